using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http.Metadata;

namespace Tovin.Backend;

/// <summary>How large things may be.</summary>
static class Limits
{
    public const int JsonBytes = 1_000_000;
    public const int AvatarBytes = 5_000_000;

    /// <summary>Titles and names.</summary>
    public const int Name = 500;

    /// <summary>Notes and descriptions.</summary>
    public const int Notes = 20_000;

    public const int Url = 4000;

    public const int MinPassword = 8;

    [return: NotNullIfNotNull(nameof(text))]
    public static string? AtMost(this string? text, int length) =>
        text is null || text.Length <= length ? text : throw Failure.Invalid("Ce texte est trop long.");

    /// <summary>The beginning, never half an emoji: for previews, and for texts from outside, whose writer cannot be told.</summary>
    public static string Cut(this string text, int length) =>
        text.Length <= length ? text : text[..(char.IsHighSurrogate(text[length - 1]) ? length - 1 : length)];

    /// <summary>Far beyond any scale, and small enough for every sum.</summary>
    [return: NotNullIfNotNull(nameof(points))]
    public static int? CheckEnergy(int? points) => points is < -10_000 or > 10_000 ? throw Failure.Invalid("Cette énergie est trop grande.") : points;

    /// <summary>Lets a route take a file of this size; others stop at the size of a JSON body.</summary>
    public static TBuilder TakesFile<TBuilder>(this TBuilder route, int bytes) where TBuilder : IEndpointConventionBuilder =>
        route.WithMetadata(new BodySize(bytes + FormBytes));

    /// <summary>What the form around a file may take.</summary>
    private const int FormBytes = 100_000;

    private sealed record BodySize(long? MaxRequestBodySize) : IRequestSizeLimitMetadata;
}

/// <summary>So many times within so long.</summary>
sealed record RateLimit(string Name, int Times, TimeSpan Within)
{
    public static readonly RateLimit Passwords = new("password", 10, TimeSpan.FromMinutes(10));
    public static readonly RateLimit Mails = new("mail", 3, TimeSpan.FromMinutes(10));
    public static readonly RateLimit PhoneCodes = new("phone code", 3, TimeSpan.FromMinutes(30));
}

/// <summary>Counts what one account or address has done lately.</summary>
sealed class RateLimits(TimeProvider time)
{
    private readonly ConcurrentDictionary<(RateLimit, string), Queue<DateTimeOffset>> _taken = new();

    /// <summary>Counts this time, or answers false when there were too many.</summary>
    public bool TryTake(RateLimit limit, string who)
    {
        var taken = _taken.GetOrAdd((limit, who), _ => new());
        var now = time.GetUtcNow();
        lock (taken)
        {
            while (taken.TryPeek(out var first) && first <= now - limit.Within)
                taken.Dequeue();
            if (taken.Count >= limit.Times)
                return false;
            taken.Enqueue(now);
            return true;
        }
    }

    public void Forget(RateLimit limit, string who) => _taken.TryRemove((limit, who), out _);

    /// <summary>Else every name that a stranger ever tried would stay in memory.</summary>
    public void ForgetLapsed()
    {
        foreach (var ((limit, who), taken) in _taken)
        {
            lock (taken)
            {
                if (taken.Count > 0 && taken.Last() <= time.GetUtcNow() - limit.Within)
                    Forget(limit, who);
            }
        }
    }
}
