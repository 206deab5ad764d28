/*
 * Recognises English words in a French text and appends their sounds. TryRead looks for the word
 * in a fixed list, then for two listed words joined together, then for the same without a final
 * "s", and last for a listed word with a French verb ending. What it finds goes through Read,
 * which applies the letter rules to each English part and the French rules to the ending. Nothing
 * is appended unless a word was found, so after false the caller can go on with the same list of
 * symbols.
 */
using System.Text.RegularExpressions;

namespace Tovin.Voice;

/// <summary>The English words that are at home in French, and how they sound there.</summary>
internal static partial class EnglishWords
{
    /// <summary>
    /// Only those that French rules would misread, and that are no other word in French. Their plurals, French verbs made of them, and
    /// words put together of two need no entry.
    /// </summary>
    private const string Words = """
        access actually addict after again aircheck airdrop airfryer airplane airpod airtag alive always amazing anything anyway anywhere
        apple asshole avenger away awesome awkward babe babyfoot babysitter babysitting back backlog backpack backpacker backstage backup bad
        bait banger barmaid baseball bathroom batman battle beach bear beat beatbox beautiful beauty bed been beer before behind believe
        benchmark best better bike biker binder binge bird birthday bitch black blackout blender blister blockbuster blood blue bluff blush
        board body bodycount bolt book boomer boost boot bootcamp booth borderline bowling boxing boy boyband boycott boysband brain brandon
        bread break brew bridesmaid brief brother brownie browser brush bubble bucket buddy buds buff buffer bug building bulldozer bullet
        bullshit bully bumble bumper burger burnout burpee buster butter buzz bye bypass cake call campfire cancelling cardigan care carer
        cat charter chatbot cheat cheated cheater checker checklist checkout cheerleader cheese cherry chicken child chill chiller cider
        clash clean cleaner cleanser click cliff close cloud clubbing coach coat cocker coding coke cold comeback comfort coming concealer
        container control cookie copyright corner cornflakes cosplay cosplayer cost cosy could counter country cover cow coworking crack
        cracker craft crash craving crazy cringe crop crossfit crossfitter crossover crowd crowdfunding crumble crush cup cut cute cutter
        cyber daddy daily dance darling dashboard dashcam dating dead deal dealer dealeuse death debriefing debug deep deezer design designer
        desk desktop developer died dinner dirty discount disney dispatcher dog donut door down drama dream dreamer drink drive driver drop
        dropshipper drum drummer dubstep duck dude dumb dumbbell ear early earplugs easy eating eats eight empowerment end energy english
        enough evening everybody everyone everything eye facebook facetime fake fallout farm fastfood father feat featuring feed fight
        fighter filler filter find finger firewall firmware first fish fit fitbit five flag flagship flakes flash flashcard flipper flirt
        floor flyer follow follower food foodie foot football ford forever forget fortnite forward free freelance freelancer freestyle freeze
        freezer friday friend friendly friendzone frontend fryer fuck full funk game gamepass gamer gap gas gate gayfriendly geek gender
        gentleman get ghost gift ginger girl girlband girlboss git give glow going good gopro gorgeous gossip green ground gun guy hack
        hacker halftime halloween hand handball hang hanger hangout happy hard hashtag hater haul head headset healer health healthy heart
        heavy hello help here hero high highland highlighter highway hiking hipster hold home homeless homepage honestly honey hoodie horse
        hotdog hotline hotspot hour house hoverboard how hub hug hunter hurt ice iced ick inbox indie influencers inside interview ironman
        jackpot james jennifer jetlag joke joker jordan joystick jump jungle kahoot kart kate ketchup key kick kid kill killer kimberley kind
        king kingdom kiss kitchen kite knight knock know kyle lady laptop laser later layout lead leader leadership learn left legend letter
        level life lifelong lifestyle lift light like line liner lipgloss lipstick literally live load logan login logout longboard lookbook
        loop loot looter loser lounge love lovely lover low luck lucky lyrics macbook made magnet make maker malware manchester mansplaining
        manspreading married marshall marshmallow mash mashup matter meanwhile medley meeting meltdown mentoring merge metal mike milk mind
        mindfulness mindset missing mixtape mommy monday money monkey monster mood moody morning mother mouse move movie music name nerd
        network never new newbie newsfeed newsletter next night nike nine nobody noob notebook nothing nowhere nude nugget number oat
        obviously offline offshore old one online open outdoor outfit outing outlet outlook outsider over pacemaker packing pad paint
        paintball partner party passing password patchwork peanut peeling perfect phishing photobooth pickpocket picture piercing pink
        pipeline pitbull planner play playlist playstation please plug podcast podcaster popcorn porn porridge postcard potter power
        powerbank powerpoint prequel preview printer provider pullover purple push puzzle quad queen queer quick quiz quizz racer racing
        racket ragequit ranked ransomware ready reason reboot red redbull reddit reel remake remember replay reply reset respawn retriever
        reveal revenge review rider riding right road roadtrip roaming rolling rookie room roommate run runner rush safe same saturday scan
        scared school scoreboard scorecard scotch screen scroll scrub seafood season selfcare selfcontrol selfie seller sequel serious
        seriously serum server setup seven sexfriend sextape shake shaker shame share shark shave shazam she sheep sheet shift shipping shirt
        shit shoot shooter shop shot shoutout showbiz showcase shower showroom showrunner shut shuttle silver since sister sitter sitting
        size skate skateboarder skill skin skipper sky skype slack slay sleep sleepy slow slowmotion slut small smart smartphone smoothie
        snake snap snickers sniper snow soccer soft softball some sometimes songwriter soul sound soundbar space spawn speak speaker speech
        speed spider spiderman spin split spoil spoiler sportswear spotlight spring sprite spy squat squid stack stalk stalker standup
        starbucks start steam stephen steve steward sticker still stim storming story stranger stream streamer street stretching strike
        strong student stuff subscriber subway sugar summer sunday sunset superhero superman surbooking surf surround sweat sweater sweet
        sweetie swift swipe take takeout talk talkie tattoo tea teacher team teaser tee teen teenager telling tenders tesla thank that their
        them then there they thing think this thread three thriller thrones through throwback thursday tiger tiktoker time timeout timer
        timing tinder tip today together tomorrow tonight tooth tote touchdown touchpad toy track tracker trail trailer trainer training
        treadmill trench trend trick trigger triggered truck true truth tuesday tuner tupperware tutorial tweet twister twitch twitcher
        twitter tyler ugly unboxing under understand unfollow unmute up update upgrade upload upper userland username vans very vibe view
        viewer vintage vinted volleyball wait waiter wake walk walkie walkman want ware warning was washing watch water wattpad wayne wear
        webinar website wedding wednesday weekly weird welcome well western wetransfer whale what whatever whatsapp when where whey which
        while white who why wild wildcard win wind window wine wing winner winter wire wireframe wireless wish wishlist witch witcher with
        wizard wolf woman women wonder wonderful word wordpress work workout world worry worst would wow wrap wrestling write writer wrong
        year yellow yesterday you young your youtube youtuber
        """;

    /// <summary>
    /// Each rule gives the letters in angle brackets the sounds after the colon, provided that the
    /// letters around them fit; with nothing after the colon they are silent. Narrow rules stand
    /// ahead of the wide one for the same letters, and a new one belongs there too: "ea" is ɛ in
    /// "bread" by a rule that names "br" and "d", and i in "beat" by the general one further on.
    /// "night" becomes n a j t, with "igh" taken as one piece. The sounds are those of a French
    /// speaker: "th" turns into s or z, and "r" into ʁ.
    /// </summary>
    private const string Table = """
        <all>(e|ing|[^V]|$): o l; ^[tw]<alk>: o k; <a[uw]>: o; w<ar>[^Ve]: ɔ ʁ; ^w<a>t: a; <ar>e: ɛ ʁ; <ay>[V]: ɛ j; <a[iy]>: ɛ; <a>(ste$|nge): ɛ;
        h<a>ve: a;
        <a>[^Vrx](e|le$|ing|y$): ɛ; <a>: a;
        m<b>$:; <bb?>: b;
        <ck>: k; <c>[eiy]: s; (te|s)<ch>: k; <ch>r: k; <ch>: t ʃ; <cc?>: k;
        <dg>e: d ʒ; <dd?>: d;
        <ear>[nlc]: œ ʁ; h<ear>t: a ʁ; [wp]<ear>: ɛ ʁ; (h|d|br|thr|spr|st)<ea>d: ɛ; h<ea>v: ɛ; r<ea>dy: ɛ; <ea>(l?th|su): ɛ;
        (br|st|gr|sw)<ea>[kt]: ɛ; <e[ae]>: i; k<ey>: i; ^<eye>: a j; <e[iy]>: ɛ;
        ([rlj]|ch)<ew>: u; <ew>: j u; <er>(s?$|ed$|[^V]): œ ʁ; [td]<ed>$: ɛ d; ^[^V]+<ed>$: ɛ d; [kpfsxh]<ed>$: t; <ed>$: d;
        ^r<e>[^Vnd][^V]?[V]: i; ^pr<e>[^V][V]: i; ^d<e>[^V][V]: e; ^[^V]+<e>$: i; <e>$:; k<e>up:; [aiouy][^V]<e>([^Vlmnrtx]|[lmt][V]):; <e>: ɛ;
        <ff?>: f;
        <gh>t:; ^<gh>: ɡ; <gh>:; <gue>$: ɡ; <gg>: ɡ; (^|fin|bur)<g>(e[aet]|i[rvft]|er): ɡ; <g>[eiy]: d ʒ; <g>: ɡ;
        <h>:;
        <igh>: a j; <ign>(er)?$: a j n; <ir>([^Ve]|$): œ ʁ; <ir>e: a j ʁ; ^[^V]+<ie>$: a j; fr<ie>nd: ɛ; fr<i>d: a j; <iew>: j u; <ie>: i;
        (^[bfkm]|eh|bl)<i>nd: a j; (w|ch)<i>ld: a j;
        (ff|t|rv)<i>ce$: i; [st]<i>ve$: i; (ch|z|out)<i>ne$: i; <i>ted$: i; <i>[^Vx](e|ing): a j; <i>: i;
        <j>: d ʒ;
        ^<kn>: n; <kk?>: k;
        <ll?>: l;
        <mm?>: m;
        <ng>$: ŋ; <nn?>: n;
        <oar>: ɔ ʁ; <oa>: o; <oor>: ɔ ʁ; bl<oo>d: œ; <oo>: u; <o[iy]>: ɔ j; <ou>ng?[de]: a w; ^h<our>: a w œ ʁ; <our>: u ʁ; <ou>(bl|ntr|ng): œ;
        t<ou>ch: œ; (^y|gr|^s|^r)<ou>: u; <ou>: a w;
        c<o>work: o; ^[hcnw]<ow>: a w; <ow>een: o w; (^|kn|gr|sh)<ow>n: o; ([^f]l|r|n)<ow>er: o; <ow>(n|d|er|el|boy): a w; <ow>: o;
        w<or>[^V]: œ ʁ;
        (^l|gl|ab)<o>ve: œ; [sc]<o>me: œ; ^<one>: w œ n; (m|br|an)<o>ther: œ; ^m<o>v: u; ^w<o>m: u; ^(t|d|wh)<o>$: u; <o>: ɔ;
        <ph>: f; <pp?>: p;
        <qu>: k w;
        <rr?>: ʁ;
        <sh>: ʃ; <ss?ion>: ʃ œ n; (ou|[bc]a|[er]lea|rea)<s>e: s; [V]<s>[V]: z; new<s>$: z; <ss?>: s;
        <tch>: t ʃ; <tion>: ʃ œ n; <ture>$: t ʃ œ ʁ; <th>er: z; ^<th>(e|is|at): z; <th>: s; <tt?>: t;
        [bg]<uy>: a j; b<ui>: i; <ui>: u; <ure>$: j u ʁ; <ue>$: u; <ur>([^V]|$): œ ʁ; (^|d|t)[pbf]<u>(ll|sh|dd): u; ^p<u>t: u; f<u>l: u;
        s<u>per: u; st<u>dy: œ;
        ([rlj]|ch)<u>[^V][ei]: u; <u>([^Vr][V]|$): j u; <u>: œ;
        <v>: v;
        <wr>: ʁ; <wh>o:; <wh?>: w;
        <x>: k s;
        ^<y>: j; ^[^V]+<ye?>(er)?$: a j; b<ye>$: a j; [V]<y>[V]: j; <y>[lmnp]e: a j; <y>: i;
        <zz?>: z
        """;

    /// <summary>
    /// Splitting on null means splitting on any white space, so the line breaks in the list do no
    /// harm, and a word listed twice counts once. The set compares letters exactly: a word with a
    /// capital is not found, which is why TryRead needs small letters.
    /// </summary>
    private static readonly HashSet<string> Known = [.. Words.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries)];
    /// <summary>
    /// Made once from the table and shared by all calls. It knows nothing of the word list, so it
    /// would give sounds to any letters; that a word is English has to be settled before.
    /// </summary>
    private static readonly LetterRules Rules = new(Table);

    /// <summary>Appends the sounds of a word in small letters, if it is English.</summary>
    public static bool TryRead(string word, List<string> symbols)
    {
        // The word as it stands goes first, so that "access" or "james" does not lose an "s" that
        // belongs to it. Only then are the final ones cut off: "burgers" is read as "burger", and
        // its plural stays silent, as in French. Split also tries each place that leaves at least
        // three letters on both sides and takes the leftmost that gives two known words, so
        // "gamenight" becomes "game" and "night". A word of five letters or fewer is never
        // divided.
        if ((Split(word) ?? Split(word.TrimEnd('s'))) is { } parts)
            return Read(parts, "", symbols);
        // Reached only when neither the word nor its singular is known, so a listed word such as
        // "dealer" or "building" is read whole and does not have its ending taken for a French
        // one.
        var verb = Verb().Match(word);
        // The stem is tried as it is, then with an "e", then with a doubled last letter made
        // single, and the first that Split knows is taken. "liker" gives "lik", which is unknown,
        // and then "like"; "snapper" gives "snapp", "snappe" and at last "snap". Stems looks at
        // the last two letters, which the pattern guarantees.
        return verb.Success && Stems(verb.Groups[1].Value).Select(Split).FirstOrDefault(stem => stem != null) is { } stem
            && Read(stem, verb.Groups[2].Value, symbols);
    }

    /// <summary>
    /// Takes parts that are already known to be English, with an empty ending when there is no
    /// French one.
    /// </summary>
    private static bool Read(string[] parts, string frenchEnding, List<string> symbols)
    {
        // Each part is read on its own, so that rules for the start or end of a word also hold at
        // the join: the "e" of "game" in "gamenight" is a final one, and silent.
        foreach (var part in parts)
            Rules.Read(part, symbols);
        // The ending follows the sounds of the whole English word and is read as French. In
        // "liker" the rules read "like" as l a j k, its "e" being silent, and "er" is then added
        // as in any French verb.
        FrenchRules.Read(frenchEnding, symbols);
        // Always true, so that TryRead can return the call itself as its answer.
        return true;
    }

    /// <summary>The word itself, or the two that it is put together of.</summary>
    private static string[]? Split(string word) => Known.Contains(word) ? [word] : Enumerable.Range(3, Math.Max(0, word.Length - 5))
        .Where(at => Known.Contains(word[..at]) && Known.Contains(word[at..])).Select(at => new[] { word[..at], word[at..] }).FirstOrDefault();

    /// <summary>"Lik-er" comes of "like", "spamm-ing" of "spam".</summary>
    private static string[] Stems(string stem) => [stem, stem + "e", stem[^1] == stem[^2] ? stem[..^1] : stem];

    /// <summary>
    /// The first group is lazy and takes as little as it can, which leaves the longest ending to
    /// the second: "dealeurs" splits into "deal" and "eurs", "likent" into "lik" and "ent". It
    /// needs two letters at least, because Stems compares the last two and would fail on a shorter
    /// stem. The endings are those of French verbs and the nouns made from them, together with
    /// "ing"; a new one has to be something that the French rules can read by itself.
    /// </summary>
    [GeneratedRegex("^(.{2,}?)(ée?s?|e[rz]|e|es|ent|ai[st]|aient|eurs?|euses?|ings?)$")]
    private static partial Regex Verb();
}
