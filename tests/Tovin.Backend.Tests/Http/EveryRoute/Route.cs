using System.Net.Http.Headers;
using System.Reflection;
using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;
using Microsoft.AspNetCore.Authorization;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend.Tests;

/// <summary>A request whose ids may still be open.</summary>
sealed record Call(HttpMethod Method, string Path, string? Body, string ContentType = "application/json")
{
    public int IdCount => $"{Path}{Body}".Count(Field.Id);

    /// <summary>Where there are too few ids, the first of the own world is taken.</summary>
    public Call With(IEnumerable<int> ids)
    {
        var next = new Queue<int>(ids);
        return this with { Path = Fill(Path), Body = Body is null ? null : Fill(Body) };

        string Fill(string text) => Regex.Replace(text, $"{Field.Id}", _ => $"{(next.TryDequeue(out var id) ? id : TwinWorlds.Distance + 1)}");
    }

    public Task<TestAnswer> SendAsync(TestCaller caller) =>
        caller.SendAsync(Method, Path, Body is null ? null : new StringContent(Body, Encoding.UTF8, MediaTypeHeaderValue.Parse(ContentType)));

    public override string ToString() => $"{Method} {Path.Cut(120)} {Body?.Cut(200)}";
}

/// <summary>A route of the server, with the calls that its handler's parameters suggest.</summary>
sealed class Route
{
    private const string Multipart = "multipart/form-data; boundary=b";

    /// <summary>What no key tells by its name: by method and pattern, a piece of the usual call and what stands in its place.</summary>
    private static readonly Dictionary<string, (string Usual, string Better)> Specials = new()
    {
        ["DELETE /api/me/referents/{id}"] = ("/x", $"/rel_{Field.Id}"),
        ["POST /api/alerts"] = ("\"x\"", "\"lost\""),
        ["POST /api/groups"] = ("\"x\"", "\"friends\""),
        ["POST /api/relationships"] = ("\"x\"", "\"ami\""),
        ["POST /api/calendar/annotations/upsert"] = ("{", "{\"external_id\":\"twin\","),
    };

    private static readonly (string Type, string Body)[] JunkBodies = [("application/json", "{\"a\":"), ("application/json", "[]"), (Multipart, "x")];

    private static readonly (string Type, string Body)[] JunkForms =
    [
        (Multipart, "--b\r\nContent-Disposition: form-data; name=\"file\"; filename=\"a\"\r\n\r\ncut off"),
        (Multipart, "--b\r\nno header\r\n\r\nx\r\n--b--\r\n"),
        (Multipart, Form("name=\"name\"\r\nContent-Type: text/plain; charset=utf-7")),
        (Multipart, Form("name=\"avatar\"; filename=\"a.jpg\"")),
        (Multipart, Form("name=\"file\"; filename=\"../..\"", "name=\"name\"", "name=\"kind\"")),
        (Multipart, Form("name=\"campus_id\"")),
        ("multipart/form-data; boundary=\"\"", "x"),
        ("application/x-www-form-urlencoded", "password=%00&phone=%00&code=%FF"),
        ("application/x-www-form-urlencoded", new string('k', 3000) + "=1"),
    ];

    private readonly HttpMethod _method;
    private readonly string _pattern;
    private readonly List<Field> _values;
    private readonly Field? _body;
    private readonly (string Type, string Body)[] _junkBodies;

    private Route(string method, RouteEndpoint endpoint, IServiceProviderIsService services)
    {
        (_method, _pattern) = (new(method), endpoint.RoutePattern.RawText!);
        var parameters = endpoint.Metadata.GetRequiredMetadata<MethodInfo>().GetParameters();
        var fields = parameters.Where(one => !services.IsService(one.ParameterType) && one.ParameterType != typeof(Caller))
            .SelectMany(one => one.IsDefined(typeof(AsParametersAttribute)) ? Field.Of(one).Keys : [Field.Of(one)]).ToList();
        _values = fields.FindAll(field => field.IsSimple);
        _body = fields.Except(_values).SingleOrDefault(field => field.Keys.Count > 0 || field.Type.IsGenericType);
        var takesForm = parameters.Any(one => one.ParameterType == typeof(HttpRequest) || one.ParameterType.IsInterface)
            || _body?.Type.GetMethod("BindAsync") is not null;
        _junkBodies = method == "GET" ? [] : takesForm ? [.. JunkBodies, .. JunkForms] : JunkBodies;
        NeedsToken = parameters.Any(one => one.ParameterType == typeof(Caller) && Field.Of(one).IsRequired)
            || (_pattern.StartsWith("/api/") && endpoint.Metadata.GetMetadata<IAllowAnonymous>() is null);
    }

    public bool NeedsToken { get; }

    public Call Usual => Make(null, "", _body?.Usual);

    /// <summary>The usual call, and the same with each optional id.</summary>
    public IEnumerable<Call> CallsWithIds => (_body?.Keys ?? []).Where(key => key.IsId && !key.IsUsual)
        .Select(key => Make(null, "", _body!.With(key, key.Usual))).Prepend(Usual).Where(call => call.IdCount > 0);

    /// <summary>One value at a time is junk, so that the others let it get far.</summary>
    public IEnumerable<Call> JunkCalls =>
    [
        .. _values.SelectMany(value => value.Junk.Select(junk => Make(value, junk, _body?.Usual))),
        .. (_body?.Junk ?? []).Select(junk => Make(null, "", junk)),
        .. _junkBodies.Select(junk => Usual with { Body = junk.Body, ContentType = junk.Type }),
    ];

    private string Resource => string.Join('/', _pattern.Split('/').Take(_pattern.StartsWith("/api/me/") ? 4 : 3));

    public static List<Route> FindAll(IServiceProvider services) =>
    [
        .. from endpoint in services.GetRequiredService<EndpointDataSource>().Endpoints.Cast<RouteEndpoint>()
           from method in endpoint.Metadata.GetMetadata<IHttpMethodMetadata>()?.HttpMethods ?? ["GET", "POST"]
           select new Route(method, endpoint, services.GetRequiredService<IServiceProviderIsService>()),
    ];

    /// <summary>Whether this one may have to show the junk that another has stored.</summary>
    public bool Reads(Route writer) => _method == HttpMethod.Get && writer._method != HttpMethod.Get && Resource == writer.Resource;

    public override string ToString() => $"{_method} {_pattern}";

    private static string Form(params string[] parts) =>
        string.Concat(parts.Select(part => $"--b\r\nContent-Disposition: form-data; {part}\r\n\r\nx\r\n")) + "--b--\r\n";

    private Call Make(Field? special, string junk, string? body)
    {
        var query = _values.ToDictionary(field => field.Name);
        var path = Regex.Replace(_pattern, @"\{\**(\w+)[^}]*\}", piece =>
            query.Remove(JsonNamingPolicy.SnakeCaseLower.ConvertName(piece.Groups[1].Value), out var field) ? Text(field) : "x");
        path += "?" + string.Join('&', query.Values.Where(field => field.IsUsual || field == special).Select(field => $"{field.Name}={Text(field)}"));
        return Specials.TryGetValue(ToString(), out var text)
            ? new(_method, body is null ? path.Replace(text.Usual, text.Better) : path, body?.Replace(text.Usual, text.Better))
            : new(_method, path, body);

        // A web server refuses a path with a zero by itself.
        string Text(Field field) => field == special
            ? Uri.EscapeDataString(Regex.Unescape(junk.Trim('"'))).Replace("%00", _pattern.Contains('{') ? "" : "%00")
            : field.Usual.Trim('"');
    }
}
