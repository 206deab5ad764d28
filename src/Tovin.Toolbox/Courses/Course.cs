/*
 * Builds typed objects from string-keyed dictionaries: courses, courses with enrolment details, a
 * page of those, and subjects. The constructors read their map through DicTools under the KEY
 * constants, which have to match the names used in the data. CoursesListResponse makes a
 * CourseWithDetails from each usable entry, and the base constructor of that reads the common
 * course fields from the same map. Course can be refreshed in place by UpdateData, while the
 * properties of the other types are set once.
 */
using System.Globalization;
using Tovin.Foundation;

namespace Tovin.Toolbox.Courses;

/// <summary>A course that an establishment gives.</summary>
public class Course
{
    public const string KEY_ID = "id";
    public const string KEY_SUBJECT_ID = "subject_id";
    public const string KEY_CODE = "code";
    public const string KEY_NAME = "name";
    public const string KEY_DESCRIPTION = "description";
    public const string KEY_RESPONSIBLE_TEACHER_ID = "responsible_teacher_id";
    public const string KEY_METADATA = "metadata";

    /// <summary>
    /// A null map leaves the defaults: 0 for Id and SubjectId, null for the rest.
    /// </summary>
    public Course(Dictionary<string, object?>? map) => UpdateData(map);

    public int Id { get; private set; }

    public int SubjectId { get; private set; }

    public string? Code { get; private set; }

    public string? Name { get; private set; }

    public string? Description { get; private set; }

    public int? ResponsibleTeacherId { get; private set; }

    public Dictionary<string, object?>? Metadata { get; private set; }

    /// <summary>
    /// A null map changes nothing, but any other map replaces all the properties of Course. It has
    /// to describe the whole course, because a key left out does not keep its old value. On a
    /// CourseWithDetails, the details added there stay as they were built.
    /// </summary>
    public void UpdateData(Dictionary<string, object?>? map)
    {
        if (map == null)
            return;
        Id = DicTools.GetValueInt32(map, KEY_ID);
        SubjectId = DicTools.GetValueInt32(map, KEY_SUBJECT_ID);
        Code = DicTools.GetValueString(map, KEY_CODE);
        Name = DicTools.GetValueString(map, KEY_NAME);
        Description = DicTools.GetValueString(map, KEY_DESCRIPTION);
        // Null means that no teacher is given, which stays distinct from an id of 0. Only a value
        // that is present goes through the conversion.
        ResponsibleTeacherId = DicTools.GetValue(map, KEY_RESPONSIBLE_TEACHER_ID) is { } teacher ? ConvertTools.ToInt32(teacher) : null;
        Metadata = DicTools.GetValueDictionary(map, KEY_METADATA);
    }
}

/// <summary>A course as the user is enrolled in it, with its names and its chat.</summary>
public sealed class CourseWithDetails(Dictionary<string, object?>? map) : Course(map)
{
    public const string KEY_SUBJECT_NAME = "subject_name";
    public const string KEY_SUBJECT_CODE = "subject_code";
    public const string KEY_CAMPUS_ID = "campus_id";
    public const string KEY_CAMPUS_NAME = "campus_name";
    public const string KEY_RESPONSIBLE_TEACHER_NAME = "responsible_teacher_name";
    /// <summary>
    /// Parsed with the invariant culture, so the user's regional settings don't change the result.
    /// A text that carries a time zone offset comes out converted to local time.
    /// </summary>
    public const string KEY_ENROLLED_AT = "enrolled_at";
    public const string KEY_CONVERSATION_ID = "conversation_id";

    public string? SubjectName { get; } = DicTools.GetValueString(map, KEY_SUBJECT_NAME);

    public string? SubjectCode { get; } = DicTools.GetValueString(map, KEY_SUBJECT_CODE);

    public int CampusId { get; } = DicTools.GetValueInt32(map, KEY_CAMPUS_ID);

    public string? CampusName { get; } = DicTools.GetValueString(map, KEY_CAMPUS_NAME);

    public string? ResponsibleTeacherName { get; } = DicTools.GetValueString(map, KEY_RESPONSIBLE_TEACHER_NAME);

    /// <summary>The earliest date when it cannot be read.</summary>
    public DateTime EnrolledAt { get; } =
        DateTime.TryParse(DicTools.GetValueString(map, KEY_ENROLLED_AT), CultureInfo.InvariantCulture, out var time) ? time : DateTime.MinValue;

    /// <summary>0 while it has no chat.</summary>
    public int ConversationId { get; } = DicTools.GetValueInt32(map, KEY_CONVERSATION_ID);
}

/// <summary>One page of the user's courses.</summary>
public sealed class CoursesListResponse(Dictionary<string, object?>? map)
{
    public const string KEY_ITEMS = "items";
    public const string KEY_TOTAL = "total";

    /// <summary>
    /// Entries that are not dictionaries, null among them, are skipped: three entries with one null
    /// give two items. Without a list the result is empty, not null.
    /// </summary>
    public List<CourseWithDetails> Items { get; } =
        [.. (DicTools.GetValueList(map, KEY_ITEMS) ?? []).OfType<Dictionary<string, object?>>().Select(item => new CourseWithDetails(item))];

    /// <summary>
    /// Read from the map and not counted from Items, so the two can differ, as with 20 items on a
    /// page out of 40 in total.
    /// </summary>
    public int Total { get; } = DicTools.GetValueInt32(map, KEY_TOTAL);
}

/// <summary>What is taught on a campus, in one course or several.</summary>
public sealed class Subject(Dictionary<string, object?>? map)
{
    public const string KEY_ID = "id";
    public const string KEY_CAMPUS_ID = "campus_id";
    public const string KEY_CODE = "code";
    public const string KEY_NAME = "name";

    public int Id { get; } = DicTools.GetValueInt32(map, KEY_ID);

    public int CampusId { get; } = DicTools.GetValueInt32(map, KEY_CAMPUS_ID);

    public string? Code { get; } = DicTools.GetValueString(map, KEY_CODE);

    public string? Name { get; } = DicTools.GetValueString(map, KEY_NAME);
}
