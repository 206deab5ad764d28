namespace Tovin.Voice;

/// <summary>The French words that are not read by the rules.</summary>
internal static class FrenchLexicon
{
    private const string Frequent = """
        le: l ə; la: l a; les: l e; un: œ ~; une: y n; des: d e; du: d y; de: d ə; et: e; est: ɛ; es: ɛ; ai: e; a: a; à: a; ou: u; où: u;
        on: ɔ ~; en: ɑ ~; dans: d ɑ ~; pour: p u ʁ; par: p a ʁ; sur: s y ʁ; sous: s u; avec: a v ɛ k; sans: s ɑ ~; ce: s ə; se: s ə;
        ne: n ə; je: ʒ ə; tu: t y; il: i l; elle: ɛ l; ils: i l; elles: ɛ l; nous: n u; vous: v u; mon: m ɔ ~; ton: t ɔ ~; son: s ɔ ~;
        ma: m a; ta: t a; sa: s a; mes: m e; tes: t e; ses: s e; que: k ə; qui: k i; quoi: k w a; oui: w i; non: n ɔ ~; moi: m w a;
        toi: t w a; soi: s w a; très: t ʁ ɛ; tres: t ʁ ɛ; bien: b j ɛ ~; rien: ʁ j ɛ ~; tout: t u; tous: t u s; toute: t u t; deux: d ø;
        trois: t ʁ w a; monsieur: m ə s j ø; messieurs: m e s j ø; femme: f a m; femmes: f a m; bonjour: b ɔ ~ ʒ u ʁ;
        bonsoir: b ɔ ~ s w a ʁ; merci: m ɛ ʁ s i; comment: k ɔ m ɑ ~; allez: a l e; vais: v ɛ; va: v a; ça: s a; ca: s a;
        quand: k ɑ ~; peux: p ø; peut: p ø; veux: v ø; veut: v ø;
        """;

    /// <summary>What people say about themselves and their day, where the rules would make another word of it.</summary>
    private const string Everyday = """
        fatigue: f a t i ɡ; fatigué: f a t i ɡ e; fatiguée: f a t i ɡ e; faim: f ɛ ~; sommeil: s ɔ m ɛ j; toilettes: t w a l ɛ t; mieux: m j ø;
        temps: t ɑ ~; longtemps: l ɔ ~ t ɑ ~; minutes: m i n y t; travail: t ʁ a v a j; examen: ɛ ɡ z a m ɛ ~; attention: a t ɑ ~ s j ɔ ~;
        viens: v j ɛ ~; vient: v j ɛ ~; bientôt: b j ɛ ~ t o; pouvez: p u v e; rendez: ʁ ɑ ~ d e; chez: ʃ e; assez: a s e;
        me: m ə; te: t ə; ces: s e; cet: s ɛ t; ceci: s ə s i;
        """;

    private const string Numbers = """
        six: s i s; sept: s ɛ t; huit: ɥ i t; dix: d i s; vingt: v ɛ ~; cinquante: s ɛ ~ k ɑ ~ t; soixante: s w a s ɑ ~ t; heures: œ ʁ;
        """;

    /// <summary>A sounded r after e, and a nasal vowel before nn or mm.</summary>
    private const string Exceptions = """
        mer: m ɛ ʁ; hier: j ɛ ʁ; fer: f ɛ ʁ; ver: v ɛ ʁ; cher: ʃ ɛ ʁ; fier: f j ɛ ʁ; amer: a m ɛ ʁ; hiver: i v ɛ ʁ; enfer: ɑ ~ f ɛ ʁ;
        super: s y p ɛ ʁ; hyper: i p ɛ ʁ; cancer: k ɑ ~ s ɛ ʁ; master: m a s t ɛ ʁ; ennui: ɑ ~ n ɥ i; ennuis: ɑ ~ n ɥ i; ennuie: ɑ ~ n ɥ i;
        emmener: ɑ ~ m ə n e; emmène: ɑ ~ m ɛ n; emmenez: ɑ ~ m ə n e;
        """;

    public static readonly Dictionary<string, string[]> CommonWords = Symbols.Table(Frequent + Everyday + Numbers + Exceptions);

    /// <summary>What stands before an apostrophe.</summary>
    public static readonly Dictionary<string, string[]> Elisions =
        Symbols.Table("qu: k; lorsqu: l ɔ ʁ s k; jusqu: ʒ y s k; puisqu: p ɥ i s k; d: d; c: s; m: m; l: l; n: n; j: ʒ; t: t; s: s");

    /// <summary>Beginnings of the words in which "ill" has an l.</summary>
    public static readonly string[] WithSoundedL = ["vill", "mill", "tranquill", "lille"];
}
