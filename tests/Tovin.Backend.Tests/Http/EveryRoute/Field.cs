using System.Collections;
using System.Reflection;
using System.Text.Json;
using Microsoft.AspNetCore.Mvc;

namespace Tovin.Backend.Tests;

/// <summary>A value in a path, a query or a body, with what can be sent for it, as JSON.</summary>
sealed record Field(string Name, Type Type, bool IsRequired)
{
    /// <summary>Stands where the id of a row goes.</summary>
    public const char Id = '§';

    /// <summary>For the keys that take no "x" or 1, and for optional ones without which a call is refused.</summary>
    private static readonly Dictionary<string, string> Usuals = new()
    {
        ["name"] = "'Nouveau'",
        ["title"] = "'Nouveau'",
        ["text_content"] = "'x'",
        ["q"] = "'a'",
        ["email"] = "'jo@example.org'",
        ["password"] = "'motdepasse'",
        ["token"] = $"'{TwinWorlds.Token}'",
        ["color"] = "'#112233'",
        ["scope"] = "'all'",
        ["start"] = "'2025-03-12T10:00:00Z'",
        ["end"] = "'2025-03-12T11:00:00Z'",
        ["frequency"] = "'WEEKLY'",
        ["period"] = "'week'",
        ["reason"] = "'spam'",
        ["key"] = "'lost'",
        ["event_type"] = "'EMOTION'",
        ["recipient_ids"] = $"['rel_{Id}']",
    };

    private static readonly string[] JunkTexts = ["''", "' '", @"'\u0000\uFFFE'", @"'\uD800'", @"'../%\u0027; --{0}<b>'", $"'{new string('é', 600)}'"];

    /// <summary>Establishments are everybody's, and a place in a list names no row.</summary>
    public bool IsId => (Name is "id" or "ids" || Name.EndsWith("_id") || Name.EndsWith("_ids"))
        && Name is not ("establishment_id" or "campus_id" or "campus_ids" or "after_id" or "before_id")
        && (Type == typeof(int) || Type.IsAssignableTo(typeof(IEnumerable<int>)) || Usuals.ContainsKey(Name));

    public bool IsUsual => IsRequired || Usuals.ContainsKey(Name);

    public bool IsSimple => Type.IsPrimitive || Type == typeof(string) || Type == typeof(DateTime) || Type == typeof(DateOnly);

    /// <summary>The keys of a record; none for other types.</summary>
    public List<Field> Keys => Type.Assembly == typeof(BackendHost).Assembly ? [.. Type.GetConstructors()[0].GetParameters().Select(Of)] : [];

    public string Usual => Usuals.TryGetValue(Name, out var usual) ? usual.Replace('\'', '"') : Type.Name switch
    {
        nameof(Int32) => IsId ? $"{Id}" : "1",
        nameof(Boolean) => "true",
        nameof(String) => "\"x\"",
        nameof(DateTime) or nameof(DateOnly) => "\"2025-03-12\"",
        _ when IsList => IsId ? $"[{Id}]" : "[]",
        _ => With(null, ""),
    };

    public IEnumerable<string> Junk => (Type.Name switch
    {
        nameof(Int32) => ["0", "-1", "2147483647", "-2147483648"],
        nameof(Boolean) => [],
        nameof(String) => JunkTexts,
        nameof(DateTime) => ["'0001-01-01T00:00:00Z'", "'9999-12-31T23:59:59Z'", "'1900-01-01T00:00:00Z'", @"'\uD800'"],
        nameof(DateOnly) => ["'0001-01-01'", "'9999-12-31'", "'1900-01-01'", "'2199-12-31'"],
        _ when IsList => ["[null]", "[]", $"[{TwinWorlds.Distance + 1},{TwinWorlds.Distance + 1}]", "['','']"],
        _ when Keys.Count > 0 => Keys.SelectMany(key => key.Junk.Select(junk => With(key, junk))),
        _ => ["{'a':null}", "{'':2147483647}", @"{'value':'\uD800'}", string.Concat(Enumerable.Repeat("{'a':", 60)) + "1" + new string('}', 60)],
    }).Append("null").Select(junk => junk.Replace('\'', '"'));

    private bool IsList => Type.IsAssignableTo(typeof(IEnumerable)) && !Type.IsAssignableTo(typeof(IDictionary));

    public static Field Of(ParameterInfo parameter)
    {
        var type = parameter.ParameterType;
        while (type.IsValueType && type.IsGenericType) // nullable or optional
            type = type.GenericTypeArguments[0];
        var isRequired = !parameter.HasDefaultValue && new NullabilityInfoContext().Create(parameter).ReadState != NullabilityState.Nullable;
        return new(parameter.GetCustomAttribute<FromQueryAttribute>()?.Name ?? JsonNamingPolicy.SnakeCaseLower.ConvertName(parameter.Name!), type, isRequired);
    }

    /// <summary>The usual object, but for one key.</summary>
    public string With(Field? special, string value) =>
        "{" + string.Join(',', Keys.Where(key => key.IsUsual || key == special).Select(key => $"\"{key.Name}\":{(key == special ? value : key.Usual)}")) + "}";
}
