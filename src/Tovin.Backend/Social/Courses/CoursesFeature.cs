/*
 * Answers with a page of the caller's enrolments, each flattened with its course, subject, campus,
 * teacher and chat. ListAsync loads what CourseAnswer.Of reads, so a new field from another
 * related row needs its own Include.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>The courses in which a user is enrolled.</summary>
sealed class CoursesFeature : Feature
{
    public override void Map(IEndpointRouteBuilder routes) => routes.MapGet("/api/me/courses", ListAsync);

    public override Task AddSamplesAsync(Samples samples) => CourseSamples.AddAsync(samples);

    internal sealed record CourseAnswer(
        int Id,
        int SubjectId,
        string Code,
        string Name,
        string? Description,
        int? ResponsibleTeacherId,
        object? Metadata,
        string SubjectName,
        string SubjectCode,
        int CampusId,
        string CampusName,
        string? ResponsibleTeacherName,
        DateTime EnrolledAt,
        int ConversationId)
    {
        /// <summary>
        /// The teacher's id is taken from the account that was found, not from the course, so id
        /// and name are present or missing together. A course without a chat is sent with
        /// conversation id 0.
        /// </summary>
        public static CourseAnswer Of(Course course, Account? teacher, DateTime enrolledAt) => new(
            course.Id, course.SubjectId, course.Code, course.Name, course.Description, teacher?.Id, Metadata: null, course.Subject.Name,
            course.Subject.Code, course.Subject.CampusId, course.Subject.Campus.Name, teacher?.DisplayName, enrolledAt, course.Chat?.Id ?? 0);
    }

    /// <summary>
    /// DefaultIfEmpty keeps courses whose teacher is unset or not found. An account has one
    /// enrolment per course, so CourseId alone gives the pages a fixed order.
    /// </summary>
    private static Task<PageAnswer<CourseAnswer>> ListAsync([AsParameters] PageRequest page, Caller caller, Database db) =>
        db.Enrolments.AsNoTracking().Of(caller).Include(row => row.Course.Subject.Campus).Include(row => row.Course.Chat)
            .SelectMany(row => db.Accounts.Where(teacher => teacher.Id == row.Course.TeacherId).DefaultIfEmpty(), (row, teacher) => new { row, teacher })
            .OrderBy(found => found.row.CourseId)
            .ToPageAsync(page, found => CourseAnswer.Of(found.row.Course, found.teacher, found.row.EnrolledAt));
}
