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
    [InlineData("aujourd'hui\npeut-e\u0302tre 🙂", "oʒuʁɥi. pø ɛtʁ ")]
    [InlineData("chanson rose petit besoin pain ligne", "ʃɑ~sɔ~ ʁɔz pəti bəzwɛ~ pɛ~ liɲ ")]
    [InlineData("s’il vous plaît", "sil vu plɛ ")]
    [InlineData("parler papier mer hier", "paʁle papje mɛʁ jɛʁ ")]
    [InlineData("bonne comme année ennui", "bɔn kɔm ane ɑ~nɥi ")]
    [InlineData("fille billet ville tranquille", "fij bijɛ vil tʁɑ~kil ")]
    [InlineData("Je suis fatiguée, j’ai faim", "ʒə sɥi fatiɡe, ʒe fɛ~ ")]
    [InlineData("à 14h30, 56.", "a katɔʁz œʁ tʁɑ~t, sɛ~kɑ~t sis. ")]
    public void French_is_read(string? text, string sounds) =>
        Assert.Equal($"^{sounds}$", string.Concat(FrenchPhonemiser.TextToIpa(text)).Replace('\u0303', '~'));

    [Theory]
    [InlineData("0 17 21 71 79 80 91", "zéro dix sept vingt et un soixante et onze soixante dix neuf quatre vingt quatre vingt onze")]
    [InlineData("100; 1 200; 2000000", "cent ; mille deux cent ; deux million")]
    [InlineData("1h, 9 h 05, 21:00, 3 hommes", "une heure, neuf heures cinq, vingt et une heure, trois hommes")]
    [InlineData("le 1er, salle B12, 2,05", "le premier, salle B douze , deux virgule zéro cinq")]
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
