using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>To-do lists, single tasks and their templates.</summary>
sealed class TodoListsFeature : Feature
{
    public override void Map(IEndpointRouteBuilder routes)
    {
        var group = routes.MapGroup("").InOneTransaction(); // two changes at once must not take one position, or make a hidden list twice
        TodoListRoutes.Map(group);
        TodoItemRoutes.Map(group);
        TodoTemplateRoutes.Map(group);
    }

    public override Task AddSamplesAsync(Samples samples) => TodoSamples.AddAsync(samples);
}
