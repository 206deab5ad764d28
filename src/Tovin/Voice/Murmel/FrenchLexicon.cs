/*
 * Holds what has to be looked up before French is read by rule: ready sounds for whole words, new
 * spellings for others, and which abbreviations are spelled letter by letter. The texts are taken
 * apart once, when the class is first used, and serve as plain lookups from then on. Respelled and
 * Links are built with ToDictionary, which throws on a key that comes twice, and that would make
 * the whole class unusable. So before adding a word to their lists, check that it is not there
 * yet; for Accented, what counts is the slug.
 */
namespace Tovin.Voice;

/// <summary>The French words that are not read by the rules.</summary>
internal static class FrenchLexicon
{
    /// <summary>
    /// Each entry is a word, a colon and its sounds with spaces between them, closed by a
    /// semicolon. A nasal vowel is written as two symbols, the vowel and then ~, so "on" is ɔ ~.
    /// Final consonants that are silent are left out even where they can be heard before a vowel:
    /// "est" is only ɛ, and its t is found in Links. Where people often leave out the accent, both
    /// spellings have an entry, as with "très" and "tres". The last semicolon must stay, because
    /// the next text is joined on directly.
    /// </summary>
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
        me: m ə; te: t ə; ces: s e; cet: s ɛ t; six: s i s; sept: s ɛ t; huit: ɥ i t; dix: d i s; sens: s ɑ ~ s; mars: m a ʁ s; août: u t;
        fils: f i s; ours: u ʁ s; os: ɔ s; bis: b i s; tennis: t e n i s; maïs: m a i s; pays: p ɛ i; œufs: ø; bœufs: b ø; amer: a m ɛ ʁ;
        enfer: ɑ ~ f ɛ ʁ; cancer: k ɑ ~ s ɛ ʁ; rose: ʁ ɔ z; examen: ɛ ɡ z a m ɛ ~; agenda: a ʒ ɛ ~ d a; bientôt: b j ɛ ~ t o; parfum: p a ʁ f œ ~;
        oignon: ɔ ɲ ɔ ~; donc: d ɔ ~ k; tabac: t a b a; estomac: ɛ s t ɔ m a; porc: p ɔ ʁ; clef: k l e; cas: k a; net: n ɛ t; brut: b ʁ y t;
        but: b y t; chut: ʃ y t; sud: s y d; gaz: ɡ a z; gars: ɡ a; exempt: ɛ ɡ z ɑ ~; exempte: ɛ ɡ z ɑ ~ t; animent: a n i m; abbaye: a b ɛ i;
        escroc: ɛ s k ʁ o; caoutchouc: k a u t ʃ u; pouls: p u; yaourt: j a u ʁ t; zoo: z o; couscous: k u s k u s; hélas: e l a s; iris: i ʁ i s;
        oasis: ɔ a z i s; lys: l i s; thym: t ɛ ~; transit: t ʁ ɑ ~ z i t; mazout: m a z u t; laser: l a z ɛ ʁ; cul: k y; zut: z y t; oups: u p s;
        us: œ s; it: i t; in: i n; the: z ə; tong: t ɔ ~ ɡ;
        """;

    /// <summary>Words from other languages, and names.</summary>
    private const string Borrowed = """
        mail: m ɛ l; email: i m ɛ l; sandwich: s ɑ ~ d w i t ʃ; internet: ɛ ~ t ɛ ʁ n ɛ t; job: d ʒ ɔ b; jazz: d ʒ a z; pizza: p i d z a;
        hamburger: ɑ ~ b œ ʁ ɡ œ ʁ; steak: s t ɛ k; chips: ʃ i p s; tacos: t a k o s; brunch: b ʁ œ n ʃ; burn: b œ ʁ n; out: a w t;
        scooter: s k u t œ ʁ; scanner: s k a n ɛ ʁ; basket: b a s k ɛ t; short: ʃ ɔ ʁ t; jeans: d ʒ i n; fun: f œ n; club: k l œ b;
        ok: o k e; covid: k ɔ v i d; stand: s t ɑ ~ d; admin: a d m i n; clown: k l u n; interview: ɛ ~ t ɛ ʁ v j u; hall: o l; fan: f a n;
        gang: ɡ ɑ ~ ɡ; set: s ɛ t; kit: k i t; bit: b i t; mat: m a t; loft: l ɔ f t; raid: ʁ ɛ d; scout: s k u t; gadget: ɡ a d ʒ ɛ t;
        reggae: ʁ e ɡ e; kayak: k a j a k; gin: d ʒ i n; flat: f l a t; my: m a j; van: v a n; noise: n ɔ j z; real: ʁ e a l; blind: b l a j n d;
        business: b i z n ɛ s; people: p i p œ l; bull: b u l; gmail: d ʒ i m ɛ l; chatgpt: t ʃ a t ʒ e p e t e; snapchat: s n a p t ʃ a t;
        android: ɑ ~ d ʁ ɔ i d; windows: w i n d o z; xbox: i k s b ɔ k s; minecraft: m a j n k ʁ a f t; ikea: i k e a; weekend: w i k ɛ n d;
        ball: b o l; hand: ɑ ~ d; bowling: b u l i ŋ; roller: ʁ ɔ l œ ʁ; goal: ɡ o l; pilates: p i l a t ɛ s; poker: p ɔ k ɛ ʁ; joker: ʒ ɔ k ɛ ʁ;
        hit: i t; hot: ɔ t; spot: s p ɔ t; design: d i z a j n; manager: m a n a d ʒ œ ʁ; blazer: b l a z ɛ ʁ; sneakers: s n i k œ ʁ s;
        toast: t o s t; nachos: n a t ʃ o s; slide: s l a j d; spoiler: s p ɔ j l e; iphone: a j f ɔ n; ipad: a j p a d; baby: b e b i; news: n j u z;
        bagel: b e ɡ œ l; muffin: m œ f i n; pancake: p a n k ɛ k; cappuccino: k a p u t ʃ i n o; messenger: m ɛ s ɛ n d ʒ œ ʁ; uber: y b ɛ ʁ;
        mcdo: m a k d o; facebook: f ɛ j s b u k; discord: d i s k ɔ ʁ d; asperger: a s p ɛ ʁ ɡ ɛ ʁ;
        """;

    /// <summary>
    /// The keys are in small letters, although these are names. Many end in a consonant that is
    /// heard, such as the s of "lucas" or the d of "david", and in others the spelling says little
    /// about the sound, as with "caen", which is k ɑ ~, or "metz", which is m ɛ s. A name that is
    /// typed in two ways needs two entries: "kevin" and "kévin" have the same sounds, and so do
    /// "ryan" and "rayan".
    /// </summary>
    private const string Names = """
        anaïs: a n a i s; maëlys: m a e l i s; ilyes: i l j ɛ s; yanis: j a n i s; lucas: l y k a s; tom: t ɔ m; evan: e v a n; dylan: d i l a n;
        ryan: ʁ a j a n; rayan: ʁ a j a n; nolan: n ɔ l a n; erwan: ɛ ʁ w a n; ethan: e t a n; kylian: k i l j a n; killian: k i l j a n;
        mehdi: m ɛ d i; leïla: l e i l a; maeva: m a e v a; kevin: k e v i n; kévin: k e v i n; steven: s t i v ɛ n; jason: ʒ e z ɔ n;
        cindy: s i n d i; wendy: w ɛ n d i; jennifer: ʒ e n i f ɛ ʁ; ingrid: i n ɡ ʁ i d; astrid: a s t ʁ i d; david: d a v i d; rachid: ʁ a ʃ i d;
        ahmed: a m ɛ d; mohamed: m ɔ a m ɛ d; gilles: ʒ i l; michaël: m i k a ɛ l; caen: k ɑ ~; rouen: ʁ w ɑ ~; reims: ʁ ɛ ~ s; aix: ɛ k s;
        metz: m ɛ s; lens: l ɑ ~ s; agen: a ʒ ɛ ~; lorient: l ɔ ʁ j ɑ ~; quimper: k ɛ ~ p ɛ ʁ; bruxelles: b ʁ y s ɛ l;
        """;

    /// <summary>What is written shorter than it is said.</summary>
    private const string Abbreviations = """
        m.: m ə s j ø; mme: m a d a m; mlle: m a d m w a z ɛ l; dr: d ɔ k t œ ʁ; etc: ɛ t s e t e ʁ a; n°: n y m e ʁ o; svp: s i l v u p l ɛ;
        stp: s i l t ə p l ɛ; rdv: ʁ ɑ ~ d e v u; bcp: b o k u; hmm: m; pff: p f; crous: k ʁ u s; cned: k n ɛ d; dsl: d e z ɔ l e; tkt: t ɛ ~ k j ɛ t;
        tqt: t ɛ ~ k j ɛ t; jsp: ʒ ə s ɛ p a; jpp: ʒ ɑ ~ p ø p l y; pk: p u ʁ k w a; pq: p u ʁ k w a; slt: s a l y; bjr: b ɔ ~ ʒ u ʁ; cc: k u k u;
        tjrs: t u ʒ u ʁ; tjr: t u ʒ u ʁ; mtn: m ɛ ~ t n ɑ ~; qqn: k ɛ l k œ ~; qqch: k ɛ l k ə ʃ o z; pcq: p a ʁ s k ə; psk: p a ʁ s k ə;
        pck: p a ʁ s k ə; prcq: p a ʁ s k ə; mnt: m ɛ ~ t n ɑ ~; dmn: d ə m ɛ ~; tjs: t u ʒ u ʁ; vrmt: v ʁ ɛ m ɑ ~; grv: ɡ ʁ a v; wsh: w ɛ ʃ;
        ptn: p y t ɛ ~; jte: ʒ t ə; qd: k ɑ ~; pr: p u ʁ; pb: p ʁ ɔ b l ɛ m; msg: m e s a ʒ; tlm: t u l m ɔ ~ d; jtm: ʒ ə t ɛ m; ajd: o ʒ u ʁ d ɥ i;
        cest: s ɛ; nn: n ɔ ~; tt: t u; tte: t u t; ns: n u; vs: v u; ms: m ɛ; bsr: b ɔ ~ s w a ʁ; dcp: d y k u; vrm: v ʁ ɛ m ɑ ~; cmt: k ɔ m ɑ ~;
        qq: k ɛ l k ə; km: k i l ɔ m ɛ t ʁ; cm: s ɑ ~ t i m ɛ t ʁ; mm: m i l i m ɛ t ʁ; kg: k i l o; cl: s ɑ ~ t i l i t ʁ; mg: m i l i ɡ ʁ a m;
        ml: m i l i l i t ʁ; min: m i n y t; h: œ ʁ; €: ø ʁ o; $: d ɔ l a ʁ; %: p u ʁ s ɑ ~; °: d ə ɡ ʁ e; °c: d ə ɡ ʁ e; &: e; +: p l y s;
        =: e ɡ a l; @: a ʁ ɔ b a z; ×: f w a; ½: d ə m i;
        """;

    /// <summary>Everyday words that are hard to recognise when somebody has typed them without their accents.</summary>
    private const string Accented = """
        accès activité après bébé café clé clés côté déjà désolé désolée difficulté élève élèves été fête frère frères gêne
        handicapé identité lumière même mêmes mère père préfère près problème problèmes progrès répète
        rêve santé sécurité société succès télé tête université vérité
        """;

    /// <summary>Dishes, names and places from elsewhere, as a French writer would put their sounds down.</summary>
    private const string Foreign = """
        abdoulaye: abdoulaille; adidas: adidasse; airbnb: èrbiènnbi; alzheimer: alzaïmère; ameli: améli; among: amonngue; angeles: anjélèsse;
        anvers: anvèrsse; arras: arasse; arte: arté; ascq: asque; asos: azosse; aymeric: émeric; ayoub: aïoube; azerty: azèrti; aïe: aille;
        bach: bak; bacon: béconne; beethoven: bétovène; ben: bain; bento: bènnto; berlioz: berlioze; bibimbap: bibimmbap; bobun: boboune;
        boccia: botcha; boomerang: boumerangue; boris: borisse; botticelli: botitchéli; bowl: bole; brieuc: brieu; bruschetta: brousquéta;
        bun: boune; burrata: bourrata; burrito: bourrito; canva: cannva; capes: capèsse; carne: carné; cassos: cassosse; cervantes: cèrvantèsse;
        chiara: kiara; chloe: chloé; churros: tchourosse; ciabatta: tchiabata; ciao: tchao; columbus: colombusse; danlos: danlosse;
        deliveroo: délivérou; dickens: dikènnse; doris: dorisse; doritos: doritosse; duras: durasse; dys: disse; easyjet: izidjète;
        edamame: édamamé; eh: é; ehlers: élèrsse; elias: éliasse; enchilada: èntchilada; erasmus: érasmusse; exit: egzite; fajita: farrita;
        farid: faride; federer: fédérère; feta: féta; focaccia: focatcha; freud: froïde; garros: garosse; giovanni: djovani; giulia: djoulia;
        gladys: gladisse; goethe: gueute; gorgonzola: gorgonndzola; guacamole: gouacamolé; gucci: goutchi; guyane: güiane; gyoza: guioza;
        halloumi: haloumi; hemingway: émingouè; holter: oltère; houmous: houmousse; hummus: houmousse; idris: idrisse; ines: inès; ischio: iskio;
        jalapeno: ralapégno; joachim: joakime; jonas: jonasse; joris: jorisse; juan: rouane; jung: youngue; keynes: kènnse; khaled: kalède;
        kierkegaard: kirkegard; kimchi: kimmtchi; klein: klaïne; kruger: krougueur; labneh: labné; laos: laosse; latte: laté; lea: léa;
        lefebvre: lefèvre; leibniz: laïbnise; leo: léo; levis: lévisse; linkedin: linnkedine; linux: linuxe; loris: lorisse; lupus: lupusse;
        macchiato: makiato; machiavel: makiavel; madrid: madride; maif: maïf; martens: martènnse; mathias: matiasse; mathis: matisse;
        matmut: matmute; matthias: matiasse; merguez: mèrguèze; miso: misso; mojito: morrito; mons: monsse; mozzarella: modzarèla; munch: mounk;
        munich: munique; naan: nane; nevers: nevèr; newton: niouttonne; nietzsche: nitche; noe: noé; onigiri: oniguiri; paella: paéya;
        pancetta: panntchéta; papeete: papété; parkinson: parquinsonne; penne: péné; pfiou: fiou; pikachu: pikatchou; poke: poké;
        prosciutto: prochouto; puccini: poutchini; quesadilla: késsadiya; qwerty: couèrti; rodez: rodèze; régis: régisse; samsung: samsoungue;
        senlis: senlisse; shakespeare: chèkspire; shanghai: changaille; shein: chiïne; skyjo: skaïdjo; skyr: skire; snoezelen: snouzelenne;
        souad: souade; stats: state; stromae: stromaï; sushi: souchi; tapas: tapasse; temu: témou; thaï: taille; thaïs: taïsse; theo: théo;
        thermos: tèrmosse; tiramisu: tiramissou; toeic: toïque; tofu: tofou; tolkien: tolkiène; trichotillomanie: tricotilomanie; troyes: troi;
        tunis: tunisse; tétanos: tétanosse; udon: oudonne; ulis: ulisse; vargas: vargasse; vesoul: vesou; vosges: voges; walid: oualide;
        wasabi: wassabi; weil: vèille; william: ouiliame; willy: ouili; wittgenstein: vitguènnstaïne; yacht: iote; younes: iounesse;
        zacharie: zakarie; zoe: zoé; zurich: zurique; zweig: svaïgue
        """;

    /// <summary>
    /// One table out of five texts, which is why each of them ends in a semicolon. A key need not
    /// be a word: "€", "%" and "m." are found in the same way, but a colon or semicolon cannot be
    /// part of one, as they divide the entries. Some words, such as "joker" and "design", are also
    /// in the list of EnglishWords with other sounds, so it matters which of the two is asked
    /// first. Foreign, used below, must not end in a semicolon: the empty entry after it would have
    /// no second half, and reading that would throw.
    /// </summary>
    public static readonly Dictionary<string, string[]> CommonWords = Symbols.Table(Frequent + Exceptions + Borrowed + Names + Abbreviations);

    /// <summary>Words that are read by the rules once they are written in another way.</summary>
    public static readonly Dictionary<string, string> Respelled = Accented.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries)
        .Select(word => (SlugHelper.ToSlug(word), word)).Concat(Foreign.Split(';', StringSplitOptions.TrimEntries).Select(entry => entry.Split(": "))
        .Select(entry => (entry[0], entry[1]))).ToDictionary();

    /// <summary>What stands before an apostrophe.</summary>
    public static readonly Dictionary<string, string[]> Elisions =
        Symbols.Table("qu: k; lorsqu: l ɔ ʁ s k; jusqu: ʒ y s k; puisqu: p ɥ i s k; d: d; c: s; m: m; l: l; n: n; j: ʒ; t: t; s: s; z: z; aujourd: o ʒ u ʁ d");

    /// <summary>The sound that links a word to a vowel after it. Without it "les écoles" is heard as "l'école".</summary>
    public static readonly Dictionary<string, string> Links = Symbols.Table("""
        z: les des mes tes ses ces nos vos leurs aux quels quelles quelques plusieurs certains certaines nous vous ils elles deux trois dans sans chez très;
        n: un on en mon ton son aucun; t: est sont ont quand tout grand petit vingt cent
        """).SelectMany(link => link.Value.Select(word => (word, link.Key))).ToDictionary();

    /// <summary>
    /// The French names of the letters, for what is spelled: "TVA" is t e, v e and a, one after the
    /// other. The keys are capitals, unlike the words in the other tables, while an abbreviation
    /// may well come in small letters. There are entries for the 26 plain letters only, so an
    /// accented letter or a digit has none here. A name can be much longer than its letter: W alone
    /// takes seven symbols.
    /// </summary>
    public static readonly Dictionary<string, string[]> Letters = Symbols.Table("""
        A: a; B: b e; C: s e; D: d e; E: ə; F: ɛ f; G: ʒ e; H: a ʃ; I: i; J: ʒ i; K: k a; L: ɛ l; M: ɛ m; N: ɛ n; O: o; P: p e; Q: k y; R: ɛ ʁ; S: ɛ s; T: t e;
        U: y; V: v e; W: d u b l ə v e; X: i k s; Y: i ɡ ʁ ɛ k; Z: z ɛ d
        """);

    /// <summary>Abbreviations that could be read as a word, but are spelled, in small letters too.</summary>
    private const string Spelled = "aah adn aesh apl cio cpam daeu ects emc ent eps etp irm iut mms nsi ong orl pib ratp rsa ssu tsa tva ufr url usa usb vae";

    /// <summary>Those that are words when they are written in small letters.</summary>
    private const string SpelledInCapitals = "AG AVS BU BUT CAP CC CHU CM DUT EDT IA ID INE IP LAS PAI PAP PQ RER RU SES TAG TER UE UV";

    /// <summary>
    /// Both lists share one set, and the case of an entry carries its meaning: one in small letters
    /// holds for every way of writing it, one in capitals only for capitals. An abbreviation that
    /// is also a word, such as "CAP", therefore belongs in the second list. The texts are split at
    /// single spaces, so they have to stay on one line, with one space between entries; a second
    /// space would add an empty entry.
    /// </summary>
    private static readonly HashSet<string> AllSpelled = [.. Spelled.Split(' '), .. SpelledInCapitals.Split(' ')];

    /// <summary>Short words that stand in capitals in a sentence without being spelled: they are always written so, or are stressed.</summary>
    private static readonly HashSet<string> ReadInCapitals = [.. """
        bac bic bip caf can dab dom dys faq gem gif mas ram rib sas sim tic toc tom zad zep
        ami bas bon bus car dur eau eux feu fou fin ici jeu jus lit lui mal mer mot nom nul pas peu rue sec son sud top vie vin vu vue lu su pu eva lou mia zoe
        """.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries)];

    /// <summary>
    /// Expects the word in small letters already, as the set compares exactly: for "BUS" the caller
    /// has to ask with "bus", and asking with "BUS" gives false. The answer says nothing about
    /// abbreviations that are spelled, which are the matter of IsSpelled.
    /// </summary>
    public static bool IsReadInCapitals(string small) => ReadInCapitals.Contains(small);

    public static bool IsSpelled(string word) => AllSpelled.Contains(word) || AllSpelled.Contains(word.ToLowerInvariant());
}
