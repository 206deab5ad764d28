namespace Tovin.Toolbox.Objects;

/// <summary>A class with one shared instance, made when it is first asked for. For the UI thread only.</summary>
public abstract class Singleton<T> where T : class, new()
{
    private static T? s_instance;

    public static T instance => s_instance ??= new();

    /// <summary>The next reader gets a new one.</summary>
    public static void DestroyInstance() => s_instance = null;

    public static bool IsInstanceValid() => s_instance is not null;
}
