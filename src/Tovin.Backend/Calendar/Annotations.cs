using System.Diagnostics.CodeAnalysis;
using System.Text.RegularExpressions;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>What is missing stays; <c>extra</c> comes whole.</summary>
sealed record AnnotationRequest(
    string? Color = null,
    Optional<int?> EnergyPoints = default,
    int? EnergyPlannedPoints = null,
    List<string>? Tags = null,
    Optional<EventExtra?> Extra = default);

/// <summary>Changes what users add to events: colour, energy, tags, thumbs, and their own wording of feed events.</summary>
sealed partial class Annotations(Database db, TimeProvider time)
{
    private DateTime Now => time.GetUtcNow().UtcDateTime;

    /// <param name="series">With its layers. Only what differs from what it gives the occurrence is kept.</param>
    public async Task ChangeAsync(CalendarEvent row, CalendarSeries? series, AnnotationRequest request)
    {
        row.Marks = (await ReadMarksAsync(row.AccountId, request)).Or(row.Marks).Unless(series?.MarksAt(row.RuleStart) ?? default);
        ChangeOccurrence(row, request);
    }

    /// <summary>Writes into the whole series or its occurrences from one on. What only an occurrence can have goes to the edited one.</summary>
    public async Task ChangeSeriesAsync(CalendarSeries series, CalendarEvent edited, string reach, AnnotationRequest request)
    {
        var (before, marks) = (series.MarksAt(edited.RuleStart), await ReadMarksAsync(series.AccountId, request));
        var start = reach == Reach.All ? DateTime.MinValue : edited.RuleStart!.Value;
        if (marks != default)
            Layer(series, start, marks);
        edited.Marks = edited.Marks.Without(marks);
        if (marks.PlannedEnergy is { } planned && planned != before.PlannedEnergy)
        {
            // Without an actual value the new planned one counts.
            await db.CalendarEvents.Where(row => row.SeriesId == series.Id && row.Id != edited.Id && row.RuleStart >= start && row.ShownStart > Now)
                .ExecuteUpdateAsync(set => set.SetProperty(row => row.ActualEnergy, (int?)null));
        }
        var wording = edited.Override;
        ChangeOccurrence(edited, request);
        edited.Override ??= wording; // never sent with a series, so its absence says nothing
    }

    /// <summary>Later ranges lose what is given anew, and only that.</summary>
    private static void Layer(CalendarSeries series, DateTime start, EventMarks marks)
    {
        foreach (var later in series.Layers.Where(layer => layer.From >= start))
            later.Marks = later.Marks.Without(marks);
        series.Layers.RemoveAll(layer => layer.From >= start && layer.Marks == default);
        var layer = series.Layers.Find(layer => layer.From == start && layer.To is null);
        if (layer is null)
            series.Layers.Add(layer = new() { AccountId = series.AccountId, From = start });
        layer.Marks = marks.Or(layer.Marks);
    }

    /// <summary>Takes the user's own wording off an occurrence, or ends a range before it.</summary>
    public static void Reset(CalendarSeries? series, CalendarEvent row, string reach)
    {
        if (reach == Reach.Single)
            row.Override = null;
        else
        {
            foreach (var layer in series?.Layers.Where(layer => !layer.IsWholeSeries && (layer.To is null || layer.To > row.RuleStart)) ?? [])
                layer.To = layer.From > row.RuleStart ? layer.From : row.RuleStart;
        }
    }

    [return: NotNullIfNotNull(nameof(color))]
    public static string? CheckColor(string? color) =>
        color is null || HtmlColor().IsMatch(color) ? color : throw Failure.Invalid("Cette couleur n’est pas valable.");

    [GeneratedRegex(@"^#[0-9A-Fa-f]{6}\z")]
    private static partial Regex HtmlColor();

    private static void ChangeOccurrence(CalendarEvent row, AnnotationRequest request)
    {
        row.IsAnnotated = true;
        row.ActualEnergy = Limits.CheckEnergy(request.EnergyPoints.Or(row.ActualEnergy));
        if (!request.Extra.IsGiven)
            return;
        row.Thumb = request.Extra.Value?.Thumb is null or "up" or "down" ? request.Extra.Value?.Thumb : throw Failure.Invalid();
        row.Override = row.ExternalId is null ? null : CheckOverride(row, request.Extra.Value?.Override); // own events change themselves
    }

    private static EventOverride? CheckOverride(CalendarEvent row, EventOverride? wording)
    {
        if (wording is null || wording == new EventOverride())
            return null;
        wording.Words.Check();
        EventTimes.Of(wording.Start ?? row.Start, wording.End ?? row.End, allDay: false);
        return wording;
    }

    private async Task<EventMarks> ReadMarksAsync(int accountId, AnnotationRequest request) =>
        new(CheckColor(request.Color), Limits.CheckEnergy(request.EnergyPlannedPoints), await OwnTagsAsync(accountId, request.Tags));

    /// <summary>In the order given, without those of other people.</summary>
    private async Task<string?> OwnTagsAsync(int accountId, List<string>? ids)
    {
        if (ids is null or [])
            return ids is null ? null : "";
        var own = await db.Tags.Where(tag => tag.AccountId == accountId).Select(tag => tag.Id.ToString()).ToListAsync();
        return string.Join(',', ids.Distinct().Where(own.Contains));
    }
}
