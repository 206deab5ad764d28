using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>Groups of friends, classes and clubs.</summary>
sealed class GroupsFeature : Feature
{
    public override void Map(IEndpointRouteBuilder routes) => GroupRoutes.Map(routes);

    public override Task AddSamplesAsync(Samples samples) => GroupSamples.AddAsync(samples);

    /// <summary>What erased accounts leave behind: groups without anybody or without an owner, and chats of two with one.</summary>
    public override async Task CleanAsync(IServiceProvider services, DateTime now, CancellationToken cancellationToken)
    {
        var db = services.GetRequiredService<Database>();
        await db.Groups.IgnoreQueryFilters()
            .Where(group => !group.Chat.Members.Any(seat => seat.PeerId == null || db.Accounts.Any(peer => peer.Id == seat.PeerId)))
            .ExecuteDeleteAsync(cancellationToken);
        await db.InTurnAsync(() => db.PassOnGroupsAsync());
    }
}
