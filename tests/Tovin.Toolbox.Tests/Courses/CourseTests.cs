/*
 * Reads a page whose items are a number, a null and one course, and expects the course alone to
 * survive, with loosely typed fields converted or defaulted.
 */
using Tovin.Foundation;
using Tovin.Toolbox.Courses;

namespace Tovin.Toolbox.Tests.Courses;

public class CourseTests
{
    [Theory]
    [InlineData("""{"id": 4, "responsible_teacher_id": "12", "conversation_id": 9, "metadata": {}}""", 12, 9, true)]
    [InlineData("""{"id": 4, "responsible_teacher_id": 0, "metadata": []}""", 0, 0, false)]
    [InlineData("""{"id": 4, "responsible_teacher_id": null, "enrolled_at": "hier"}""", null, 0, false)]
    public void A_page_gives_its_courses_and_passes_over_what_is_none(string course, int? teacher, int chat, bool hasMetadata)
    {
        // The text "12" becomes 12, a null teacher stays null, a missing conversation gives 0, an
        // empty list is no metadata, and "hier" falls back to DateTime.MinValue.
        var page = new CoursesListResponse(JSON.Deserialize($$"""{"total": 7, "items": [3, null, {{course}}]}""") as Dictionary<string, object?>);

        var read = Assert.Single(page.Items);
        Assert.Equal(
            (7, 4, teacher, chat, hasMetadata, DateTime.MinValue),
            (page.Total, read.Id, read.ResponsibleTeacherId, read.ConversationId, read.Metadata != null, read.EnrolledAt));
    }
}
