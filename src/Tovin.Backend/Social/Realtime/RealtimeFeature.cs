/*
 * Sets up the chat websocket, which is opened in two steps: a POST gives the caller a ticket, and
 * the GET that follows brings it in the query, where ConnectAsync trades it for its holder. The
 * services are singletons because both requests and all sockets must share the same tickets and
 * the same hub.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>The websocket that tells of new messages, typing and presence.</summary>
sealed class RealtimeFeature : Feature
{
    public override void AddServices(IServiceCollection services)
    {
        services.AddSingleton<OpenSockets>();
        services.AddSingleton<SocketTickets>();
        services.AddSingleton<ChatHub>();
        services.AddSingleton<ChatSockets>();
    }

    public override void Map(IEndpointRouteBuilder routes)
    {
        routes.MapPost("/api/ws/ticket", GiveTicket).WithMetadata(new AnsweredAnew());
        // Anonymous because the ticket takes the place of the sign-in: without a valid one, Take
        // gives null and the answer is Unauthorized.
        routes.MapGet("/api/ws", ConnectAsync).AllowAnonymous();
    }

    public override Task CleanAsync(IServiceProvider services, DateTime now, CancellationToken cancellationToken)
    {
        services.GetRequiredService<SocketTickets>().ForgetLapsed();
        return Task.CompletedTask;
    }

    internal sealed record TicketAnswer(string Ticket);

    private static TicketAnswer GiveTicket(Caller caller, SocketTickets tickets) => new(tickets.Give(caller));

    private static Task ConnectAsync(string? ticket, HttpContext context, SocketTickets tickets, ChatSockets chat) =>
        chat.ServeAsync(context, tickets.Take(ticket) ?? throw Failure.Unauthorized());
}
