using System.Net;

namespace Tovin.Backend.Tests;

public class OutsideAddressesTests
{
    [Theory]
    [InlineData("93.184.215.14", true)]
    [InlineData("2606:2800:21f:cb07:6820:80da:af6b:8b2c", true)]
    [InlineData("::ffff:93.184.215.14", true)]
    [InlineData("127.0.0.1", false)]
    [InlineData("10.1.2.3", false)]
    [InlineData("172.31.0.1", false)]
    [InlineData("192.168.1.1", false)]
    [InlineData("169.254.169.254", false)]
    [InlineData("100.64.0.1", false)]
    [InlineData("0.0.0.0", false)]
    [InlineData("224.0.0.1", false)]
    [InlineData("255.255.255.255", false)]
    [InlineData("::1", false)]
    [InlineData("::", false)]
    [InlineData("::ffff:127.0.0.1", false)]
    [InlineData("::127.0.0.1", false)]
    [InlineData("64:ff9b::7f00:1", false)]
    [InlineData("2002:7f00:1::", false)]
    [InlineData("2001:0:1::", false)]
    [InlineData("fe80::1", false)]
    [InlineData("fd00::1", false)]
    [InlineData("ff02::1", false)]
    public void Only_the_open_internet_is_public(string address, bool isPublic) =>
        Assert.Equal(isPublic, OutsideAddresses.IsPublic(IPAddress.Parse(address)));

    [Theory]
    [InlineData("https://127.0.0.1/")]
    [InlineData("https://localhost/")]
    [InlineData("https://[::ffff:10.0.0.1]/")]
    [InlineData("https://2130706433/")] // 127.0.0.1 as one number
    [InlineData("https://ida:secret@example.org/")]
    [InlineData("http://example.org/")]
    [InlineData("file:///etc/passwd")]
    public async Task Closed_address_is_refused_without_a_connection(string address)
    {
        using var outside = new OutsideAddresses(new());

        var refusal = await Assert.ThrowsAsync<HttpRequestException>(() =>
            outside.ReadAsync(new Uri(address), 1000, onlyHttps: true, TestContext.Current.CancellationToken));

        Assert.Contains("address", refusal.Message + refusal.InnerException?.Message);
    }
}
