/*
 * Holds the courses, the subjects they belong to and the enrolments that tie accounts to them. A
 * course reaches its campus through its subject, and the unique index lets an account enrol in a
 * course only once.
 */
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>A course that an establishment gives on one of its campuses.</summary>
sealed class Course
{
    public int Id { get; set; }

    public int SubjectId { get; set; }

    public Subject Subject { get; set; } = null!;

    public string Code { get; set; } = "";

    public string Name { get; set; } = "";

    public string? Description { get; set; }

    /// <summary>
    /// A bare id without a navigation property, so a query that needs the teacher's name must join
    /// the accounts itself.
    /// </summary>
    public int? TeacherId { get; set; }

    /// <summary>
    /// Null for a course without a chat. The link is stored on the other side, in
    /// Conversation.CourseId.
    /// </summary>
    public Conversation? Chat { get; set; }
}

sealed class Subject
{
    public int Id { get; set; }

    public int CampusId { get; set; }

    public Campus Campus { get; set; } = null!;

    public string Code { get; set; } = "";

    public string Name { get; set; } = "";
}

/// <summary>Somebody takes or gives a course.</summary>
[Index(nameof(AccountId), nameof(CourseId), IsUnique = true)]
sealed class Enrolment : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public int CourseId { get; set; }

    public Course Course { get; set; } = null!;

    public DateTime EnrolledAt { get; set; }
}

partial class Database
{
    public DbSet<Course> Courses => Set<Course>();

    public DbSet<Enrolment> Enrolments => Set<Enrolment>();
}
