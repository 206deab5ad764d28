using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>To-do lists, single tasks and their templates.</summary>
sealed class TodoListsFeature : Feature
{
    public override void Map(IEndpointRouteBuilder routes)
    {
        var group = routes.MapGroup("").AddEndpointFilter(WriteInTurnAsync);
        TodoListRoutes.Map(group);
        TodoItemRoutes.Map(group);
        TodoTemplateRoutes.Map(group);
    }

    public override Task AddSamplesAsync(Samples samples) => TodoSamples.AddAsync(samples);

    /// <summary>Every change reads before it writes: two at once must not take one position, or make a hidden list twice.</summary>
    private static async ValueTask<object?> WriteInTurnAsync(EndpointFilterInvocationContext context, EndpointFilterDelegate next)
    {
        if (HttpMethods.IsGet(context.HttpContext.Request.Method))
            return await next(context);
        await using var transaction = await context.HttpContext.RequestServices.GetRequiredService<Database>().Database.BeginTransactionAsync();
        var answer = await next(context);
        await transaction.CommitAsync();
        return answer;
    }
}
