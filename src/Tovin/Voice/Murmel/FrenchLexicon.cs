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
        """;

    /// <summary>Everyday words that break the rules. A plural is found by its singular.</summary>
    private const string Exceptions = """
        me: m ə; te: t ə; ces: s e; cet: s ɛ t; six: s i s; sept: s ɛ t; huit: ɥ i t; dix: d i s; eu: y; sens: s ɑ ~ s;
        mars: m a ʁ s; août: u t; fils: f i s; ours: u ʁ s; os: ɔ s; bis: b i s; tennis: t e n i s; maïs: m a i s; pays: p ɛ i; œufs: ø; bœufs: b ø;
        amer: a m ɛ ʁ; enfer: ɑ ~ f ɛ ʁ; cancer: k ɑ ~ s ɛ ʁ; rose: ʁ ɔ z;
        examen: ɛ ɡ z a m ɛ ~; agenda: a ʒ ɛ ~ d a; bientôt: b j ɛ ~ t o; parfum: p a ʁ f œ ~; oignon: ɔ ɲ ɔ ~; donc: d ɔ ~ k; tabac: t a b a; estomac: ɛ s t ɔ m a;
        porc: p ɔ ʁ; clef: k l e; cas: k a; net: n ɛ t; brut: b ʁ y t; but: b y t; chut: ʃ y t; sud: s y d; gaz: ɡ a z;
        gars: ɡ a; exempt: ɛ ɡ z ɑ ~; exempte: ɛ ɡ z ɑ ~ t; animent: a n i m; linguistique: l ɛ ~ ɡ ɥ i s t i k;
        poêle: p w a l; pouls: p u; yaourt: j a u ʁ t; zoo: z o; couscous: k u s k u s; hélas: e l a s; iris: i ʁ i s; oasis: ɔ a z i s;
        """;

    /// <summary>Words from other languages, and names.</summary>
    private const string Borrowed = """
        week: w i k; end: ɛ n d; mail: m ɛ l; email: i m ɛ l; sandwich: s ɑ ~ d w i t ʃ; internet: ɛ ~ t ɛ ʁ n ɛ t; foot: f u t; food: f u d; job: d ʒ ɔ b;
        jazz: d ʒ a z; pizza: p i d z a; burger: b œ ʁ ɡ œ ʁ; hamburger: ɑ ~ b œ ʁ ɡ œ ʁ; steak: s t ɛ k; chips: ʃ i p s; tacos: t a k o s; brunch: b ʁ œ n ʃ;
        coach: k o t ʃ; burn: b œ ʁ n; out: a w t; leader: l i d œ ʁ; scooter: s k u t œ ʁ; scanner: s k a n ɛ ʁ; basket: b a s k ɛ t;
        short: ʃ ɔ ʁ t; shirt: ʃ œ ʁ t; sweat: s w ɛ t; jeans: d ʒ i n; fun: f œ n; bug: b œ ɡ; club: k l œ b; live: l a j v; like: l a j k; ok: o k e;
        covid: k ɔ v i d; stand: s t ɑ ~ d; admin: a d m i n; clown: k l u n; interview: ɛ ~ t ɛ ʁ v j u;
        facebook: f ɛ j s b u k; discord: d i s k ɔ ʁ d; netflix: n ɛ t f l i k s; word: w œ ʁ d; asperger: a s p ɛ ʁ ɡ ɛ ʁ;
        agnès: a ɲ ɛ s; inès: i n ɛ s; anaïs: a n a i s; kevin: k e v i n; david: d a v i d; mohamed: m ɔ a m ɛ d; caen: k ɑ ~; rouen: ʁ w ɑ ~; reims: ʁ ɛ ~ s;
        """;

    /// <summary>What is written shorter than it is said.</summary>
    private const string Abbreviations = """
        m.: m ə s j ø; mme: m a d a m; mlle: m a d m w a z ɛ l; dr: d ɔ k t œ ʁ; etc: ɛ t s e t e ʁ a; n°: n y m e ʁ o;
        svp: s i l v u p l ɛ; stp: s i l t ə p l ɛ; rdv: ʁ ɑ ~ d e v u; bcp: b o k u; hmm: m; pff: p f; crous: k ʁ u s;
        km: k i l ɔ m ɛ t ʁ; cm: s ɑ ~ t i m ɛ t ʁ; mm: m i l i m ɛ t ʁ; kg: k i l o; mg: m i l i ɡ ʁ a m; ml: m i l i l i t ʁ; min: m i n y t; h: œ ʁ;
        €: ø ʁ o; $: d ɔ l a ʁ; %: p u ʁ s ɑ ~; °: d ə ɡ ʁ e; °c: d ə ɡ ʁ e; &: e; +: p l y s; =: e ɡ a l; @: a ʁ ɔ b a z;
        """;

    public static readonly Dictionary<string, string[]> CommonWords = Symbols.Table(Frequent + Exceptions + Borrowed + Abbreviations);

    /// <summary>What stands before an apostrophe.</summary>
    public static readonly Dictionary<string, string[]> Elisions =
        Symbols.Table("qu: k; lorsqu: l ɔ ʁ s k; jusqu: ʒ y s k; puisqu: p ɥ i s k; d: d; c: s; m: m; l: l; n: n; j: ʒ; t: t; s: s; aujourd: o ʒ u ʁ d");

    /// <summary>The sound that links a word to a vowel after it. Without it "les écoles" is heard as "l'école".</summary>
    public static readonly Dictionary<string, string> Links = Symbols.Table("""
        z: les des mes tes ses ces nos vos leurs aux quels quelles quelques plusieurs certains certaines nous vous ils elles deux trois dans sans chez très;
        n: un on en mon ton son aucun; t: est sont ont quand tout grand petit vingt cent
        """).SelectMany(link => link.Value.Select(word => (word, link.Key))).ToDictionary();

    public static readonly Dictionary<string, string[]> Letters = Symbols.Table("""
        A: a; B: b e; C: s e; D: d e; E: ə; F: ɛ f; G: ʒ e; H: a ʃ; I: i; J: ʒ i; K: k a; L: ɛ l; M: ɛ m; N: ɛ n; O: o; P: p e; Q: k y; R: ɛ ʁ; S: ɛ s; T: t e;
        U: y; V: v e; W: d u b l ə v e; X: i k s; Y: i ɡ ʁ ɛ k; Z: z ɛ d
        """);

    /// <summary>Abbreviations that could be read as a word, but are spelled.</summary>
    public static readonly HashSet<string> Spelled =
    [
        .. "AAH ADN AESH APL AVS BUT CAP CHU CIO DUT EDT EMC ENT EPS ETP IA ID INE IP IRM IUT NSI ONG".Split(' '),
        .. "ORL PAI PAP PIB RER RSA SES TER TSA TVA UE UFR URL USA USB UV".Split(' '),
    ];
}
