using Tovin.Gallery;
using Tovin.Voice;

namespace Tovin.Tests;

public class PhonemiserTests
{
    private static readonly EnglishPhonemiser English = new(new CMUDict(
        ";;; a note\r\nHELLO  HH AH0 L OW1\nHELLO  X\nWORLD W ER1 L D\nTHE  DH IY1\nFIVE F AY1 V\nALONE\n"));

    [Theory]
    [InlineData(null, "")]
    [InlineData("Bonjour\u00A0! C’est l'eau qu'il", "bɔ~ʒuʁ! sɛ lo kil ")]
    [InlineData("aujourd'hui\npeut-e\u0302tre 🙂", "oʒuʁdɥi. pø tɛtʁ ")]
    [InlineData("chanson rose petit besoin pain ligne", "ʃɑ~sɔ~ ʁɔz pəti bəzwɛ~ pɛ~ liɲ ")]
    [InlineData("s’il vous plaît", "sil vu plɛ ")]
    [InlineData("parler papier mer hier", "paʁle papje mɛʁ jɛʁ ")]
    [InlineData("bonne comme année ennui", "bɔn kɔm ane ɑ~nɥi ")]
    [InlineData("fille billet ville tranquille", "fij bijɛ vil tʁɑ~kil ")]
    [InlineData("Je suis fatiguée, j’ai faim", "ʒə sɥi fatiɡe, ʒe fɛ~ ")]
    [InlineData("à 14h30, 56.", "a katɔʁz œʁ tʁɑ~t, sɛ~kɑ~t sis. ")]
    [InlineData("pourquoi coûte goût août", "puʁkwa kut ɡu ut ")]
    [InlineData("travaille oreille soleil accueil orgueil œil cheville", "tʁavaj ɔʁɛj sɔlɛj akœj ɔʁɡœj œj ʃəvij ")]
    [InlineData("langue guitare aiguille ambiguë Guadeloupe", "lɑ~ɡ ɡitaʁ ɛɡɥij ɑ~biɡy ɡwadlup ")]
    [InlineData("technique psychiatre chorale écho chien", "tɛknik psikjatʁ kɔʁal eko ʃjɛ~ ")]
    [InlineData("combien moyen lycéen science patient client", "kɔ~bjɛ~ mwajɛ~ liseɛ~ sjɑ~s pasjɑ~ kljɑ~ ")]
    [InlineData("mangent viennent étudient vraiment contents parents", "mɑ~ʒ vjɛn etydi vʁɛmɑ~ kɔ~tɑ~ paʁɑ~ ")]
    [InlineData("cahiers univers femmes œufs oeuf bus dessous", "kaje ynivɛʁ fam ø œf bys dəsu ")]
    [InlineData("accident démocratie question exact deuxième évidemment", "aksidɑ~ demɔkʁasi kɛstjɔ~ ɛɡzakt døzjɛm evidamɑ~ ")]
    [InlineData("Je me sens, le sens, tous les jours, à tous", "ʒə mə sɑ~, lə sɑ~s, tu le ʒuʁ, a tus ")]
    [InlineData("les écoles, d'un ami, ils ont, les yeux, les handicapés", "lez ekɔl, dœ~n ami, ilz ɔ~, lez jø, le ɑ~dikape ")]
    [InlineData("TP, QCM, CPE, TDAH, l’ENT, salle B, NON, Y a-t-il", "tepe, kyseɛm, sepeə, tedeaaʃ, ləɛnte, sal be, nɔ~, i a til ")]
    [InlineData("1,50 €, 20 %, -3 °C, 2 m, 5 km/h, 16/20", "œ~n øʁo sɛ~kɑ~t, vɛ~ puʁsɑ~, mwɛ~ tʁwa dəɡʁe, dø mɛtʁ, sɛ~k kilɔmɛtʁ œʁ, sɛz syʁ vɛ~ ")]
    [InlineData("un second gars exempt, ils animent, linguistique", "œ~ səɡɔ~ ɡa ɛɡzɑ~, ilz anim, lɛ~ɡɥistik ")]
    [InlineData("il eut, elle ressent, un païen, un revers, coopérer, zoologie", "il y, ɛl ʁəsɑ~, œ~ paiɛ~, œ~ ʁəvɛʁ, kɔɔpeʁe, zɔɔlɔʒi ")]
    [InlineData("Dsl, jsuis à la BU, c bon, t où ?", "dezɔle, ʒsɥi a la bey, se bɔ~, te u? ")]
    [InlineData("J ai ete a l ecole apres, vas-y", "ʒe ete a lekɔl apʁɛ, va zi ")]
    [InlineData("Mon aesh, Tom, Djibril, le hand du weekend", "mɔ~n aəɛsaʃ, tɔm, dʒibʁil, lə ɑ~d dy wikɛnd ")]
    [InlineData("les fils du casque, 10h–11h", "le fil dy kask, dis œʁ ɔ~z œʁ ")]
    [InlineData("Un streamer a liké ma playlist, quel burn-out", "œ~ stʁimœʁ a lajke ma plɛlist, kɛl bœʁn awt ")]
    [InlineData("ton screenshot, le workshop, Domino's, la ville de Nice", "tɔ~ skʁinʃɔt, lə wœʁkʃɔp, dɔmino, la vil də nis ")]
    [InlineData("En L1 ou en VAE, un CM, le VIH, je ne veux PAS", "ɑ~ ɛl œ~ u ɑ~ veaə, œ~ seɛm, lə veiaʃ, ʒə nə vø pa ")]
    [InlineData("JE VAIS MAL, MA VIE", "ʒə vɛ mal, ma vi ")]
    [InlineData("Du tofu, João Weber, chez Mandela et Roger", "dy tɔfu, ʒɔao wəbɛʁ, ʃe mɑ~dela e ʁɔʒe ")]
    [InlineData("Le probleme de lea@caf.fr", "lə pʁɔblɛm də lea aʁɔbaz kaf pwɛ~ ɛfɛʁ ")]
    [InlineData("M. Roy, Mme Roy, n° 4, rdv, etc.", "məsjø ʁwa, madam ʁwa, nymeʁo katʁ, ʁɑ~devu, ɛtseteʁa. ")]
    public void French_is_read(string? text, string sounds) =>
        Assert.Equal($"^{sounds}$", string.Concat(FrenchPhonemiser.TextToIpa(text)).Replace('\u0303', '~'));

    [Theory]
    [InlineData("0 17 21 71 79 80 91", "zéro dix sept vingt et un soixante et onze soixante dix neuf quatre vingt quatre vingt onze")]
    [InlineData("100; 1 200; 2000000", "cent ; mille deux cent ; deux million")]
    [InlineData("1h, 9 h 05, 21:00, 3 hommes", "une heure, neuf heures cinq, vingt et une heure, trois hommes")]
    [InlineData("le 1er, salle B12, 2,05", "le premier, salle B douze , deux virgule zéro cinq")]
    [InlineData("2e 5ème 9e 12e", "deuxième cinquième neuvième douzième")]
    [InlineData("le 14/10, 14/10, jeudi 8/10", "le quatorze / dix , quatorze / dix , jeudi huit / dix")]
    [InlineData("un 8/10, 7,5/10, le 12/20, 01/10/20", "un huit sur dix , sept virgule cinq sur dix , le douze sur vingt , zéro un / dix / vingt")]
    [InlineData("1m65, 250 g, 9 m², 12.5, 7j/7", "un mètre soixante cinq , deux cent cinquante grammes , neuf mètres carrés , douze virgule cinq , sept jours sur sept")]
    [InlineData("3/4 d'heure, le 3/4, 2/3 jours", "trois quart d'heure, le trois / quatre , deux / trois jours")]
    [InlineData("le XIXe siècle, Henri IV, François Ier, p. 6", "le dix neuvième siècle, Henri quatre , François premier, page six")]
    [InlineData("le 2nd, en 2nde, un dessin 2d", "le second, en seconde, un dessin deux d")]
    [InlineData("0612000399", "zéro six douze zéro zéro zéro trois quatre vingt dix neuf")]
    [InlineData("1111111111111", "un un un un un un un un un un un un un")]
    public void French_numbers_are_written_out(string text, string words) =>
        Assert.Equal(words.Split(' '), FrenchNumbers.ReplaceNumbersWithWords(text).Split(' ', StringSplitOptions.RemoveEmptyEntries));

    [Theory]
    [InlineData("Hello, world.", "həlˈoʊ, wˈɜːld. ")]
    [InlineData("The world to the.", "ðə wˈɜːld tə ðˈiː. ")]
    [InlineData("-5", ", fˈaɪv ")]
    [InlineData("banana telephone alone", "bænænæ tɛlˈɛfɒnɛ ælˈɒnɛ ")]
    public void English_is_read(string text, string sounds) =>
        Assert.Equal($"^{sounds}$", string.Concat(English.TextToIPASymbols(PiperModelConfig.LoadFromJson(new TinyVoice("a").config)!, text)));

    [Theory]
    [InlineData("0 105 2024 1000", "zero one hundred and five two thousand and twenty four one thousand")]
    [InlineData("1234560", "one million two hundred and thirty four thousand five hundred and sixty")]
    [InlineData("3rd 99999999999999999999", "3rd 99999999999999999999")]
    public void English_numbers_are_written_out(string text, string words) => Assert.Equal(words, DigitsToWords.ReplaceNumbersWithWords(text));

    [Fact]
    public void Symbols_that_a_voice_lacks_are_replaced_split_or_dropped()
    {
        var config = PiperModelConfig.LoadFromJson("""{"phoneme_id_map": {"ə": [14, 1], "ɹ": 7.9, "ɑ": 3, "c": [], "d": "x"}}""")!;
        Assert.Equal([14, 0, 7, 0, 3, 0, 0, 0, 0, 0], EnglishPhonemiser.IPASymbolsToPhonemeIDs(config, ["ɜ", "ɹ", "ɑː", "g", "", "c", "d"]));
    }
}
