/*
 * Turns a French word in small letters into sounds by spelling rules, for words that
 * FrenchPhonemiser found no other way to read. Read first writes "oeu" and "oeil" with œ, then
 * drops a silent final s, and LetterRules walks through what is left. Dropping the s lets the
 * rules for word ends fit: "chats" becomes "chat", whose final t is silent, so ʃ and a remain. The
 * "-ents" of nouns keeps its s, because a rule of its own in the table expects it.
 */
using System.Text.RegularExpressions;

namespace Tovin.Voice;

/// <summary>How French letters sound.</summary>
internal static partial class FrenchRules
{
    /// <summary>An "-ent" is that of a verb, and silent, unless its word is among those listed.</summary>
    private const string Table = """
        <aill>: a j; <ail>$: a j; <ain>N: ɛ ~; <aim>$: ɛ ~; ^p<ay>s: ɛ i; <ay>(a|ane?)$: a j; ^[bm]<ay>o: a j; ^c<ay>e: a j; <ay>[V]: ɛ j; f<ai>s([ao]|i[^tr]): ə; <a[iîy]>: ɛ; <aoû>: u; s<aou>: u; <ault>$: o; <a>w[aio]: a; <a[uw]>: o;
        <an>N: ɑ ~; [fplt]<aon>: ɑ ~; <am>[bp]: ɑ ~; <[aàâä]>: a;
        m<b>$: ; <bb?>: b;
        <cc>[eéèêiy]: k s; <cc>: k; <cqu>: k; <ch>[lmnrt]: k; psy<ch>(é|[aio]($|[^q])): k; ^or<ch>[ei][ds]: k; ar<ch>(é[ot]|aï|ang): k;
        ^<ch>(or[aé]|oris|aris|ao|œ|ol): k; é<ch>o$: k; te<ch>$: k; <ch>: ʃ; (pe|tin)<ct>$: ; n<c>$: ; ^se<c>on: ɡ; <ck>: k; <c>[eéèêëiîy]: s;
        <c>: k; <ç>: s;
        (oo|ee|ea|ï)<d>$: d; <d>$: ; <dd?>: d;
        <eau>: o; j<ean>N: ɑ ~; j<ea>n: a; <e[ae]>: i; <eill>: ɛ j; <eil>$: ɛ j; (^|[mnp]|ein)st<ein>$: a j n; ^<ein>s: a j n; <ein>N: ɛ ~; <ei>: ɛ; <euill>: œ j; <euil>$: œ j; j<eun>$: œ ~;
        ^<e[uû]>([et]?$|rent$|ss|mes$): y;
        <eu>([dtx]?$|[dstx][V]|tr): ø; ^<eu>: ø; <e[uû]>: œ; <ey>[V]: ɛ j; <ey>: ɛ; <e>mment$: a; ^(r|dés)?<emm>([eéèê]|[ai][giln]|it): ɑ ~ m; ^<enn>(u[iy]|eig|o): ɑ ~ n;
        <em>[bp]: ɑ ~; app<en>di: ɛ ~; ^b<en>j: ɛ ~;
        <ent?s>$: ɑ ~; ^serm<ent>$: ɑ ~; ([lrèîû]m|omm|gramm|prim|[fs]um|llum|stim|[nr]tam|clam|^(ai|fri|ra)m)<ent>$: ; m<ent>$: ɑ ~; ^[^V]<ent>$: ɑ ~;
        (^ar?|ur|[glé]li|ili|exi|ul|^ser|tin)g<ent>$: ɑ ~; (inno|réti|ré|dé|^ac|es|ja|pour)c<ent>$: ɑ ~;
        ([cn]ci|évi|pru|rési|cé|nfi|^ar|stri)d<ent>$: ɑ ~; (^ta|vio|xcel|inso|[iy]va|bu|[fpr]u|omno)l<ent>$: ɑ ~;
        (perma|^conti|perti|^imm?i|émi)n<ent>$: ɑ ~; (é|^pa|^flo|^lau|appa|spa|[cé]cur|ncur|tor)r<ent>$: ɑ ~; ^vinc<ent>$: ɑ ~;
        ^(ab|pré|con|res)s<ent>$: ɑ ~; (^con|écon|mpé|mit|mpo|^la)t<ent>$: ɑ ~; (^[cs]ou|^au?|para|fer)v<ent>$: ɑ ~; ([rs]é|élo|lin)qu<ent>$: ɑ ~;
        serp<ent>$: ɑ ~; flu<ent>$: ɑ ~; <ent>$: ;
        [iïyé]<en>($|dr|[fsv]): ɛ ~; <en>$: ɛ n; <en>N: ɑ ~;
        ^[dlm]<es>(que|d[aei]): e; (^|[^r]|.r)<e>(.*[^V])?i?o$: e; <e>([^V]|[qg]u|ch|gn|[bcdfgptv][lr])e$: ɛ; ^<e>[^Vx][Vhlr]: e; <e>$: ; ^(hyp|sup|int)<e>r: ɛ; ^[^V]+<er>$: ɛ ʁ; ^[fht]i<er>$: ɛ ʁ; (uni|vol|^tra|^di|^en|per|^hi|^re)v<er>$: ɛ ʁ;
        ([ao]m|n[gs]|^ma|clu)st<er>$: ɛ ʁ; <er>$: e; <e[dz]>$: e; [V]<e>F: ; ^r<e>ss[eo]: ə; (^|par)d<e>ss[ou]: ə; <e>x: ɛ;
        <e>([bcdfgkptv][lr]|[cp]h|gn|[gq]u)[V]: ə; <e>[^Vh]([^V]|$): ɛ; [V][nm]?[bcdfgjklmnprstv]<e>[^V]([aeouéèê]|i([^V]|$)): ; <e>: ə; <[éæ]>: e;
        <[èêë]>: ɛ;
        [cn]er<f>$: ; <ff?>: f;
        (^sta|dia)<gn>: ɡ n; ^a<gn>o: ɡ n; co<gn>i: ɡ n; <gn>: ɲ; <guë>: ɡ y; ai<gu>ill: ɡ ɥ; <gueill?>: ɡ œ j; (^i?|ja|lin)<gu>a: ɡ w; lin<gu>is: ɡ ɥ;
        <gu>[aâeéèêëiîoy]: ɡ; <ge>[aoâô]: ʒ; <gg>[eé]: ɡ ʒ; [nr]<g>$: ; <g>t: ; <g>[eéèêëiîy]: ʒ; <gg?>: ɡ;
        <h>: ;
        (^|^v|^m|tranqu|^l|dist|osc|ach)<ill>: i l; [^e]v<ill>e$: i l; <ill>ion: i l; <ill>: i j; <ing>$: i ŋ; <[iï]n>N: ɛ ~; <im>[bp]: ɛ ~;
        (pat|quot|cl|^or|sc|gréd|cip|ffic|^défic|vén)<ient>$: j ɑ ~; [vt]<ient>$: j ɛ ~; <ient>$: i; <i>e$: i; <i>eF: i; [bcdfgptv][lr]<i>[V]: i j;
        <i>[V]: j; <[iîï]>: i;
        <j>: ʒ;
        <kk?>: k;
        (gent|out|fus|pers|sourc|nombr)i<l>$: ; <ll?>: l;
        (auto|da)<mn>: n; <mm?>: m;
        <nn?>: n;
        <oin>N: w ɛ ~; <o[iî]>: w a; p<oê>: w a; ^[cgt]<oy>[ao]: ɔ j; <oy>[V]: w a j; <oy>: w a; <ouill>: u j; <ouil>$: u j; <ou>e(nt)?$: u; <ou>eF: u; <ou>[V]: w; alc<oo>: ɔ; ^c<oo>[pr]: ɔ ɔ; ^z<oo>[lp]: ɔ ɔ;
        ^(f|ph)?<oe>[dnst]: e; <o[uùûo]>: u; <ow>$: o; <ow>: a w; <om>[bp]: ɔ ~; n<om>$: ɔ ~; ^c<om>t: ɔ ~; m<oell>: w a l; <on>N: ɔ ~; <o>([pt]?$|s[V]|tion): o; <o>: ɔ; <[ôö]>: o;
        <ph>: f; om<pt>$: ; om<p>t: ; ^(ba|scul)<p>t: ; ^se<p>ti[èe]m: ; (ou|[aeo]m|r|tro|siro|galo|dra)<p>$: ; <pp?>: p;
        ^(a|é|s|adé)<qu>a: k w; ^<qu>a(dr|rtz): k w; <qu?>: k;
        <rr?>: ʁ;
        <sch>iz: s k; <sch>: ʃ; é<sh>: z; <sh>: ʃ; (anti|aéro|télé|micro)<s>: s; (para|e)<s>ol$: s; tra<s>on: s; vrai<s>em: s; <sc>[eéèêiy]: s; <ss>: s;
        [V]<s>h?[V]: z; ^tran<s>[V]: z; <s>: s;
        ^é<t>ion$: t; [sx]<t>i: t; <t>i(on|el|eu[sx]|al|aux|aire): s; (pa|quo|mar|véni|hi)<t>ien: s; (ra|pa)<t>io$: s; pa<t>iem: s; ini<t>i[aeé]: s; (cra|ma|ner|minu|pé)<t>ie$: s;
        ^mon<t>(p|réa): ; ([sclp]|oo|ee|ea)<t>$: t; <t>$: ; s<th>m: ; <tt?h?>: t;
        [cg]<ueill?>: œ j; <uill>: ɥ i j; <uy>[V]: ɥ i j; <un>N: œ ~; <um>[bp]: œ ~; <um>$: ɔ m; <u>i: ɥ; (k|ts)<u>$: u; <[uùûü]>: y;
        <v>: v;
        ^<w>ag: v; <w>: w;
        ^(|in|h|co|ré)e<x>h?[V]: ɡ z; ^<x>[V]: ɡ z; <x>ième: z; ^au<x>q: ; soi<x>: s; <x>c[eiéè]: k; [aeor]<x>$: k s; [iy]n<x>$: k s; ([mwln]|tr|ér)i<x>$: k s; <x>$: ; <x>: k s;
        <ym>[bp]: ɛ ~; <yn>N: ɛ ~; <y>[V]: j; <y>: i;
        t<z>$: s; <z>$: ; <zz?>: z;
        <œill?>: œ j; <œu>[dx]?$: ø; <œu?>: œ
        """;

    /// <summary>
    /// Parsed once, on first use of the class, so a malformed entry makes that use fail. Entries
    /// are parted by semicolons, with none after the last, as an empty entry cannot be parsed. An
    /// entry cannot hold "(?:" or a lookbehind, since it is cut at each colon and angle bracket,
    /// and capital V, N and F are replaced wherever they stand. Among rules for the same first
    /// letter the earlier wins, so narrow ones must precede broad ones: in "bateaux", "eau" gives o
    /// before any rule for a lone e is tried. A letter that no rule fits is passed over in silence.
    /// </summary>
    private static readonly LetterRules Rules = new(Table);

    /// <summary>Appends the sounds of a word in small letters.</summary>
    public static void Read(string word, List<string> symbols) =>
        Rules.Read(SilentPlural().Replace(word.Replace("oeu", "œu").Replace("oeil", "œil"), ""), symbols);

    /// <summary>Not in "stress", the "-ents" of nouns, and Latin words such as "campus".</summary>
    [GeneratedRegex("(?<!s|ent|ü|[^iyé]en|([^cdr]|[aéu]r)è|((^|to|ni|ey|io|ir|abri|la|ix)b|iat|vir|amp|rs|mul|bon|mal|ps|[ims]in|ct|oc|cess|sens|tér|^an|^op|corp|pyr|lypt|^hum|^ton|^lot|muc|i)u|(cér|cosm|herm)o)s$")]
    private static partial Regex SilentPlural();
}
