/*
 * Builds a card for one session out of its period, creation date and status badge, and passes the
 * session to the given action on a click.
 */
namespace Tovin.Reflective;

/// <summary>One talk: its days, when it began, and whether it goes on.</summary>
public class ReflectiveSessionRow : ReflectiveCard
{
    /// <summary>Fills a new one.</summary>
    public ReflectiveSessionRow SetSession(ReflectiveSession session, Action<ReflectiveSession> onTap)
    {
        // Each call adds a handler and lines without removing earlier ones, so a row takes one
        // session.
        Click += (_, _) => onTap(session);
        DateTime[] days = [session.periodStart.Date, session.periodEnd.Date];
        // Distinct leaves a single date without a dash when the period begins and ends on the same
        // day.
        AddLine(AccessibilityLabels.KeepDatesWhole(string.Join(" – ", days.Distinct().Select(AccessibilityLabels.MediumDate))), "Text strong");
        AddLine(string.Format(L.Get("MenuReflective_SessionRow_CreatedAt"), DateOf(session.createdAt)), "Label soft");
        var badge = new ReflectiveBadge();
        badge.Show(session.status.ToLocKey(), session.isOpen);
        Add(badge);
        AddSpoken(L.Get(session.status.ToLocKey()));
        return this;
    }
}
