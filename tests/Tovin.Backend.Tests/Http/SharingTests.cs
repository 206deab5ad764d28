using System.Net;
using System.Net.Http.Json;
using System.Net.Sockets;

namespace Tovin.Backend.Tests;

public class SharingTests(PlainBackend plain)
{
    [Theory]
    [InlineData("http://127.0.0.1:27620", "", null)]
    [InlineData("http://[::]:80", "https://tovin.example.org/", null)]
    [InlineData("tovin.example.org", "", "BACKEND_ADDRESS")]
    [InlineData("http://0.0.0.0:80", "", "PUBLIC_ADDRESS")]
    [InlineData("http://127.0.0.1:80", "https://example.org/tovin", "without a path")]
    [InlineData("http://192.168.1.5:80", "", "in the clear")]
    [InlineData("http://0.0.0.0:80", "http://tovin.example.org", "in the clear")]
    [InlineData("https://127.0.0.1:443", "", "certificate")]
    public void Addresses_that_cannot_work_are_explained(string address, string publicAddress, string? advice)
    {
        var refusal = Record.Exception(new BackendSettings { Address = address, PublicAddress = publicAddress }.CheckAddresses);

        if (advice is null)
            Assert.Null(refusal);
        else
            Assert.Contains(advice, refusal?.Message);
    }

    [Fact]
    public Task Shared_server_never_moves_to_another_port() => Assert.ThrowsAsync<IOException>(() =>
        TestBackend.StartAsync(settings => settings with { Address = plain.Backend.Address, KeepsPort = true }));

    [Fact]
    public async Task Behind_a_proxy_links_are_public_registrations_are_counted_by_caller_and_sample_people_stay_out()
    {
        var own = $"http://127.0.0.1:{FreePort()}";
        await using var backend = await TestBackend.StartAsync(settings =>
            settings with { Address = own, PublicAddress = "https://tovin.example.org/", RegistrationsPerHour = 1, SampleData = true });

        Assert.Equal((409, 204), (await RegisterAsync("lea", "203.0.113.1"), await RegisterAsync("a", "203.0.113.1"))); // what was refused made no account
        Assert.Equal((204, 429), (await RegisterAsync("a", "203.0.113.1"), await RegisterAsync("b", "9.9.9.9, 203.0.113.1")));
        Assert.Equal((204, 429), (await RegisterAsync("c", "2001:db8::1"), await RegisterAsync("d", "2001:db8::2")));
        Assert.Contains("href=\"https://tovin.example.org/", backend.LastLetter());
        backend.Time.Advance(TimeSpan.FromHours(1));
        Assert.Equal(204, await RegisterAsync("b", "203.0.113.1"));
        Assert.Equal(401, await PostAsync("/login", new { identifier = "admin", password = "bienvenue" }, "127.0.0.1"));

        Task<int> RegisterAsync(string pseudo, string from) =>
            PostAsync("/register", new { pseudo, email = pseudo + "@example.org", password = "motdepasse" }, from);

        async Task<int> PostAsync(string path, object body, string from)
        {
            using var request = new HttpRequestMessage(HttpMethod.Post, path) { Content = JsonContent.Create(body) };
            request.Headers.Host = "tovin.example.org";
            request.Headers.Add("X-Forwarded-For", from);
            return (int)(await new TestCaller(own).SendAsync(request)).Status;
        }
    }

    private static int FreePort()
    {
        using var probe = new TcpListener(IPAddress.Loopback, 0);
        probe.Start();
        return ((IPEndPoint)probe.LocalEndpoint).Port;
    }
}
