/*
 * Feeds answers written as digits into QuestionAnswers and compares the suggested tools and the
 * parts of the summary, including their order.
 */
using Tovin.App;

namespace Tovin.Tests;

public class QuestionAnswersTests
{
    /// <summary>Scales as digits from 0 to 4, wishes as 0 and 1, in the order of their keys.</summary>
    [Theory]
    [InlineData("222222", "00000", "", "")]
    [InlineData("122222", "00000", "TimeTimer ReflexiveTime UsefullAppsOrga", "Thanks SomeWidgets Agenda")]
    [InlineData("232222", "00000", "", "Thanks")]
    [InlineData("224224", "00000", "CampusInfos CalmMeDown PreRecordedMessages TimeTimer MyGarden", "Thanks SomeWidgets LevelAndAlert")]
    [InlineData("222340", "00000", "MyInfos ToDoLists TimeTimer MyGarden", "Thanks SomeWidgets Agenda")]
    [InlineData("222222", "01000", "CampusInfos", "Thanks SomeWidgets Social")]
    [InlineData("222222", "10101", "TimeTimer ToDoLists ActivityReport ReflexiveTime MyEnergy PreRecordedMessages UsefullAppsUnderstand", "Thanks SomeWidgets AgendaAndSocial")]
    [InlineData("202222", "00010", "CampusInfos CalmMeDown PreRecordedMessages TimeTimer ReflexiveTime MyGarden", "Thanks SomeWidgets Social")]
    public void Answers_call_for_tools_and_a_summary(string scales, string wishes, string widgets, string summary)
    {
        // Subtracting '0' turns a digit into its number; 0 and 4 are the ends of the scale.
        var answers = new QuestionAnswers([.. scales.Select(digit => digit - '0')], [.. wishes.Select(digit => digit == '1')], 0, 4);

        Assert.Equal(widgets, string.Join(' ', answers.widgets));
        // Cuts off the common start of the text keys, so the table holds only their endings.
        Assert.Equal(summary, string.Join(' ', answers.Summarise().Select(id => id["PopupQuestionsDone_Body_".Length..])));
    }
}
