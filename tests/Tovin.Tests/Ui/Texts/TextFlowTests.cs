namespace Tovin.Tests.Ui;

public class TextFlowTests
{
    /// <summary>Every letter is one wide.</summary>
    [Theory]
    [InlineData("Cours de biologie", 8, 3, "Cours de|biologie")]
    [InlineData("Psychologie du travail", 8, 4, "Psychol…|du|travail")]
    [InlineData("Bibliothèque", 7, 2, "Biblio…")]
    [InlineData("Rendez-vous", 8, 2, "Rendez-|vous")]
    [InlineData("Groupe de parole", 5, 2, "Grou…|de p…")]
    [InlineData("Pause au calme", 8, 1, "Pause a…")]
    [InlineData("Cours de biologie", 5, 2, "Cours|de b…")]
    [InlineData("Repos ", 5, 1, "Repos")]
    [InlineData("Repos", 0, 1, "…")]
    [InlineData("", 5, 1, "")]
    public void Titles_break_between_words_and_never_into_scraps(string title, int width, int lines, string expected)
    {
        var pieces = new TextFlow(width, lines, 1, word => word.Length).Break(title);
        var broken = pieces.GroupBy(piece => piece.line).Select(line => string.Join(' ', line.Select(piece => piece.text)));
        Assert.Equal(expected, string.Join('|', broken));
    }
}
