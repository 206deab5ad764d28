using System.Diagnostics;
using System.Globalization;
using System.Net;
using System.Net.Http.Headers;
using System.Runtime.CompilerServices;
using System.Text;
using System.Text.Json;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Time.Testing;

[assembly: AssemblyFixture(typeof(Tovin.Backend.Tests.SampleBackend))]
[assembly: AssemblyFixture(typeof(Tovin.Backend.Tests.PlainBackend))]

namespace Tovin.Backend.Tests;

/// <summary>A real back-end on a free port with a data folder and a clock of its own.</summary>
public sealed class TestBackend : IAsyncDisposable
{
    /// <summary>How long anything may take in real time. Only a fault uses it up, so it is enough for a very busy computer.</summary>
    public static readonly TimeSpan Patience = TimeSpan.FromSeconds(60);

    private readonly BackendHost _host;

    private TestBackend(BackendHost host, string folder, FakeTimeProvider time)
    {
        _host = host;
        Folder = folder;
        Time = time;
        Anybody = new(host.address);
    }

    public string Folder { get; }

    public FakeTimeProvider Time { get; }

    /// <summary>A caller who is not signed in.</summary>
    public TestCaller Anybody { get; }

    public string Address => _host.address;

    public IServiceProvider Services => _host.Services;

    /// <summary>A region with a calendar of its own, which no back-end may follow.</summary>
    [ModuleInitializer]
    internal static void LiveInThailand() => CultureInfo.DefaultThreadCurrentCulture = CultureInfo.GetCultureInfo("th-TH");

    public static async Task<TestBackend> StartAsync(Func<BackendSettings, BackendSettings>? change = null)
    {
        var place = Place.current;
        var time = new FakeTimeProvider(TimeZoneInfo.ConvertTimeToUtc(new DateTime(2025, 3, 12) + place.time, place.zone));
        time.SetLocalTimeZone(place.zone);
        var settings = new BackendSettings
        {
            DataFolder = Directory.CreateTempSubdirectory("tovin-").FullName,
            Address = "http://127.0.0.1:0",
            SampleData = false,
            Time = time,
        };
        settings = change?.Invoke(settings) ?? settings;
        return new(await BackendHost.StartAsync(settings, TestContext.Current.CancellationToken), settings.DataFolder, time);
    }

    /// <summary>Another back-end, with what this one has left.</summary>
    public async Task<TestBackend> RestartAsync(Func<Task>? meanwhile = null)
    {
        await _host.StopAsync();
        await (meanwhile?.Invoke() ?? Task.CompletedTask);
        return new((await StartAsync(settings => settings with { DataFolder = Folder, Time = Time }))._host, Folder, Time);
    }

    public async Task<TestCaller> SignInAsync(string identifier, string password = "bienvenue")
    {
        var answer = await Anybody.PostAsync("/login", new { identifier, password });
        Assert.Equal(HttpStatusCode.OK, answer.Status);
        return new(Address, answer.Body);
    }

    /// <summary>A new account, signed in.</summary>
    public async Task<TestCaller> RegisterAsync(string pseudo)
    {
        var answer = await Anybody.PostAsync("/register", new { pseudo, email = pseudo + "@example.org", password = "motdepasse" });
        Assert.Equal(HttpStatusCode.NoContent, answer.Status);
        await Anybody.GetAsync(LastLink());
        return await SignInAsync(pseudo, "motdepasse");
    }

    /// <summary>A new account, signed in without the slow way over its password.</summary>
    public async Task<TestCaller> AddAccountAsync()
    {
        await using var scope = _host.Services.CreateAsyncScope();
        var accounts = scope.ServiceProvider.GetRequiredService<Accounts>();
        var account = new Account { Email = $"{Guid.NewGuid():n}@example.org", EmailConfirmed = true };
        await accounts.CreateWithFreePseudoAsync(account);
        return new(Address, JsonSerializer.SerializeToElement(await accounts.SignInAsync(account), Json.Options));
    }

    /// <summary>The newest mail or text message.</summary>
    public string LastLetter() => File.ReadAllText(Directory.GetFiles(Path.Combine(Folder, "outbox")).MaxBy(file => file.Split('-')[^1])!);

    /// <summary>Path and query of the link in the newest mail.</summary>
    public string LastLink() => WebUtility.HtmlDecode(LastLetter().Split("href=\"" + Address)[1].Split('"')[0]);

    /// <summary>Looks into the database, past the rules of the routes.</summary>
    internal async Task<T> ReadAsync<T>(Func<Database, Task<T>> read)
    {
        await using var scope = _host.Services.CreateAsyncScope();
        return await read(scope.ServiceProvider.GetRequiredService<Database>());
    }

    /// <summary>Waits for what the back-end does by itself.</summary>
    public static async Task EventuallyAsync(Func<Task<bool>> isDone)
    {
        for (var waited = Stopwatch.StartNew(); !await isDone();)
        {
            Assert.True(waited.Elapsed < Patience, "It did not happen.");
            await Task.Delay(50, TestContext.Current.CancellationToken);
        }
    }

    public async ValueTask DisposeAsync()
    {
        await _host.StopAsync();
        if (Directory.Exists(Folder)) // a next one may have been here
            Directory.Delete(Folder, recursive: true);
    }
}

/// <summary>One back-end with the sample data for all tests that leave it as it is.</summary>
public sealed class SampleBackend : IAsyncLifetime
{
    public TestBackend Backend { get; private set; } = null!;

    public async ValueTask InitializeAsync() => Backend = await TestBackend.StartAsync(settings => settings with { SampleData = true });

    public ValueTask DisposeAsync() => Backend.DisposeAsync();
}

/// <summary>One empty back-end for all tests that only need an account of their own and leave the clock alone.</summary>
public sealed class PlainBackend : IAsyncLifetime
{
    public TestBackend Backend { get; private set; } = null!;

    public async ValueTask InitializeAsync() => Backend = await TestBackend.StartAsync(settings => settings with { FetchPrivateAddresses = true });

    public ValueTask DisposeAsync() => Backend.DisposeAsync();
}

/// <summary>An answer; <c>Body</c> is undefined when there is none or when it is no JSON.</summary>
public sealed record TestAnswer(HttpStatusCode Status, JsonElement Body, string Text, HttpContentHeaders Headers)
{
    public string? Error => Body.ValueKind == JsonValueKind.Object && Body.TryGetProperty("error", out var error) ? error.GetString() : null;
}

/// <summary>Sends requests as one person.</summary>
public sealed class TestCaller(string address, JsonElement signIn = default)
{
    private readonly HttpClient _client = new(new SocketsHttpHandler { Expect100ContinueTimeout = TimeSpan.FromMinutes(1) }) { BaseAddress = new(address) };

    public JsonElement SignIn => signIn;

    public int Id => signIn.GetProperty("user").GetProperty("id").GetInt32();

    public string RefreshToken => signIn.GetProperty("refresh_token").GetString()!;

    public Task<TestAnswer> GetAsync(string path) => SendAsync(HttpMethod.Get, path);

    public Task<TestAnswer> PostAsync(string path, object? body = null) => SendAsync(HttpMethod.Post, path, body);

    public Task<TestAnswer> PutAsync(string path, object body) => SendAsync(HttpMethod.Put, path, body);

    public Task<TestAnswer> PatchAsync(string path, object body) => SendAsync(HttpMethod.Patch, path, body);

    public Task<TestAnswer> DeleteAsync(string path) => SendAsync(HttpMethod.Delete, path);

    /// <param name="body">An object with the keys as they travel, or ready content.</param>
    /// <param name="key">Under the same one the request counts as sent again.</param>
    public async Task<TestAnswer> SendAsync(HttpMethod method, string path, object? body = null, string? key = null)
    {
        using var request = new HttpRequestMessage(method, path);
        if (key is not null)
            request.Headers.Add("Idempotency-Key", key);
        request.Content = body as HttpContent ?? (body is null ? null : new StringContent(JsonSerializer.Serialize(body), Encoding.UTF8, "application/json"));
        if (request.Content?.Headers.ContentLength > 1_000_000)
            request.Headers.ExpectContinue = true; // else a refusal may close the connection while the body is still being sent
        if (signIn.ValueKind == JsonValueKind.Object)
            request.Headers.Authorization = new("Bearer", signIn.GetProperty("token").GetString());
        return await SendAsync(request);
    }

    public async Task<TestAnswer> SendAsync(HttpRequestMessage request)
    {
        using var response = await _client.SendAsync(request, TestContext.Current.CancellationToken);
        var text = await response.Content.ReadAsStringAsync(TestContext.Current.CancellationToken);
        var isJson = response.Content.Headers.ContentType?.MediaType == "application/json";
        return new(response.StatusCode, isJson ? JsonSerializer.Deserialize<JsonElement>(text) : default, text, response.Content.Headers);
    }
}
