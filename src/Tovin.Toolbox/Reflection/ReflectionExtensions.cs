using System.Reflection;
using System.Runtime.CompilerServices;

namespace Tovin.Toolbox.Reflection;

/// <summary>Finds extension methods at run time.</summary>
public static class ReflectionExtensions
{
    private const BindingFlags OwnStatics = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>Those that extend exactly this type, not one of its bases.</summary>
    public static IEnumerable<MethodInfo> GetExtensionMethods(this Type type, Assembly extensionsAssembly) =>
        from holder in extensionsAssembly.GetTypes()
        where !holder.IsGenericType && !holder.IsNested
        from method in holder.GetMethods(OwnStatics)
        where method.IsDefined(typeof(ExtensionAttribute), inherit: false) && method.GetParameters().FirstOrDefault()?.ParameterType == type
        select method;

    public static MethodInfo? GetExtensionMethod(this Type type, Assembly extensionsAssembly, string name) =>
        type.GetExtensionMethods(extensionsAssembly).FirstOrDefault(method => method.Name == name);

    /// <summary><paramref name="types"/> are the parameters after the extended one. Where their number settles it, they are not compared.</summary>
    public static MethodInfo? GetExtensionMethod(this Type type, Assembly extensionsAssembly, string name, Type[] types)
    {
        var candidates = type.GetExtensionMethods(extensionsAssembly)
            .Where(method => method.Name == name && method.GetParameters().Length == types.Length + 1)
            .ToList();
        return candidates is [var only]
            ? only
            : candidates.Find(method => method.GetParameters().Skip(1).Select(parameter => parameter.ParameterType).SequenceEqual(types));
    }
}
