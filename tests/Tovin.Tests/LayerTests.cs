/*
 * Holds the program to its structure by reading its compiled types and its source folders. Two of
 * the tests rest on UsedBy, which gathers the types that a type names in its base, interfaces,
 * fields, signatures and method bodies; WithParts then takes arrays and generics apart. One test
 * compares the ranks of both ends of such a use, the other walks from App.Program and looks for
 * types that it never meets. Method bodies are decoded by NamedIn, which needs the Codes table.
 * The remaining tests compare namespaces with folders and look at the assembly references.
 */
using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using Tovin.Voice;
using Tovin.Wellbeing;

namespace Tovin.Tests;

/// <summary>A folder of the program uses only what stands before it. Read from the compiled code, so that views count too.</summary>
public class LayerTests
{
    private const BindingFlags Declared =
        BindingFlags.DeclaredOnly | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static;

    /// <summary>Every other folder is a feature.</summary>
    private static readonly string[] Layers = ["Device", "Localisation", "Ui", "Server", "Accounts", "Notifications", "feature", "App"];

    /// <summary>The window toolkit has the names of the first four too, and the last one is everybody's way back up.</summary>
    private static readonly string[] InRootNamespace = [nameof(Menu), nameof(Popup), nameof(Page), nameof(ToggleButton), nameof(AppManager)];

    /// <summary>
    /// What the program does not call goes into the library, or away. These stay beside their relatives, because they need the window,
    /// or the program's connection and texts.
    /// </summary>
    private static readonly Type[] OnlyForOthers =
    [
        typeof(CaptureManager), typeof(CloudResources), typeof(EnergyGraph), typeof(ShowVersion), typeof(SkinnedDropdownLabel), typeof(SkinnedToggleRaw),
        typeof(Spectrum), typeof(SpectrumVisualizer), typeof(SyncScrollRects), typeof(UtilsTexture), typeof(UtilsUI),
        typeof(WebServiceApiWellnessDisplayPrefs), typeof(WebServiceApiWellnessIndicator), typeof(WellnessDisplayPrefs),
    ];

    /// <summary>
    /// Static fields are initialised from top to bottom, so this one has to stay above Parts, which
    /// copies its value.
    /// </summary>
    private static readonly Assembly Program = typeof(AppManager).Assembly;

    private static readonly Assembly[] Parts = [Program, typeof(JSON).Assembly];

    /// <summary>
    /// The key is the signed 16-bit value of the instruction. Codes of two bytes start with 0xFE
    /// and are therefore negative: 0xFE01 is stored as -511, and NamedIn has to build the same
    /// number.
    /// </summary>
    private static readonly Dictionary<short, OpCode> Codes =
        typeof(OpCodes).GetFields().Select(field => (OpCode)field.GetValue(null)!).ToDictionary(code => code.Value);

    [Fact]
    public void No_arrow_runs_backwards()
    {
        // Equal ranks may use each other, so features may call features. Tovin.Calendar has rank
        // 6: it may use Server (3), but not App (7). AppManager stands outside this order and is
        // open to everything from Accounts (4) upwards. Nested types are examined too, which
        // brings in the bodies of lambdas and async methods, and Outermost then names the class
        // they were written in.
        var backwards =
            from type in Program.GetTypes().Where(IsOurs)
            from used in UsedBy(type).SelectMany(WithParts).Where(IsOurs)
            where Outermost(used) == typeof(AppManager) ? Rank(type) < Array.IndexOf(Layers, "Accounts") : Rank(used) > Rank(type)
            select $"{Outermost(type).FullName} uses {Outermost(used).FullName}";
        // The query runs again for the message. Distinct is needed because each member that names
        // the same type yields the same pair.
        Assert.False(backwards.Any(), string.Join('\n', backwards.Distinct()));
    }

    [Fact]
    public void Namespaces_follow_the_top_folders()
    {
        var root = SourceFolder();
        // The first folder below the root decides, however deep the file lies. The file name
        // counts up to its first dot, so Menu.cs and Menu.axaml.cs both stand for Menu. A file
        // without a file-scoped namespace gives an empty group and is listed as astray.
        var astray =
            from folder in Directory.GetDirectories(root).Select(Path.GetFileName).Except(["bin", "obj"])
            from file in Directory.GetFiles(Path.Combine(root, folder!), "*.cs", SearchOption.AllDirectories)
            let expected = InRootNamespace.Contains(Path.GetFileName(file).Split('.')[0]) ? "Tovin" : "Tovin." + folder
            where Regex.Match(File.ReadAllText(file), @"(?m)^namespace ([\w.]+);").Groups[1].Value != expected
            select file;
        Assert.Empty(astray);
    }

    /// <summary>
    /// An assembly's list of references holds what its compiled code uses, so a name in it means
    /// that something of that library is called.
    /// </summary>
    [Fact]
    public void The_program_loads_nothing_of_the_library_that_it_does_not_call() =>
        Assert.DoesNotContain(Program.GetReferencedAssemblies(), name => name.Name is "Tovin.Toolbox" or "Tovin.Scenes");

    [Fact]
    public void The_program_reaches_all_that_it_is_made_of()
    {
        // Doubles as the end of the walk: a type that is already in the set is not opened again,
        // so circles stop.
        var reached = new HashSet<Type>();
        var found = new Stack<Type>([typeof(App.Program)]);
        while (found.TryPop(out var type))
        {
            // Generic types are stored by their definition, so that two uses with different
            // arguments count as one type and match what GetTypes returns. Types of other
            // assemblies end here; their type arguments were already split off by WithParts.
            if (Parts.Contains(type.Assembly) && reached.Add(type.IsConstructedGenericType ? type.GetGenericTypeDefinition() : type))
            {
                foreach (var used in UsedBy(type).SelectMany(WithParts))
                    found.Push(used);
            }
        }
        // Reaching a nested type is enough to count its outermost class as reached.
        var unreached = Parts.SelectMany(part => part.GetTypes()).Where(IsWritten).Except(reached.Select(Outermost)).ToList();
        // The sets must be equal, so the test fails both when a new type is called by nothing and
        // when a type in OnlyForOthers has come into use. The message lists the two cases apart.
        Assert.True(unreached.ToHashSet().SetEquals(OnlyForOthers), "Nothing calls these:\n" + string.Join('\n', unreached.Except(OnlyForOthers))
            + "\nThe program calls these:\n" + string.Join('\n', OnlyForOthers.Except(unreached)));
    }

    /// <summary>
    /// The path is filled in at compile time, so callers pass no argument and the sources must
    /// still lie there. The three steps up remove the file name, Tovin.Tests and tests.
    /// </summary>
    private static string SourceFolder([CallerFilePath] string thisFile = "") => Path.GetFullPath(Path.Combine(thisFile, "../../../src/Tovin"));

    private static bool IsOurs(Type type) => type.Assembly == Program && type.Namespace?.Split('.')[0] == "Tovin";

    /// <summary>By hand, and more than constants, whose users the compiler leaves no trace of.</summary>
    private static bool IsWritten(Type type) => !type.IsNested && type.Namespace?.Split('.')[0] == "Tovin"
        && !type.IsDefined(typeof(CompilerGeneratedAttribute)) && type.GetMembers(Declared).Any(member => member is not FieldInfo { IsLiteral: true });

    private static Type Outermost(Type type) => type.DeclaringType is { } outer ? Outermost(outer) : type;

    /// <summary>
    /// Expects a type that IsOurs accepts, since it splits the namespace without a check.
    /// Tovin.Calendar is no layer and becomes "feature", 6. In the bare namespace Tovin, AppManager
    /// and what is nested in it rank as App, 7, and the rest as Ui, 2.
    /// </summary>
    private static int Rank(Type type)
    {
        var folder = type.Namespace != "Tovin" ? type.Namespace!.Split('.')[1] : Outermost(type) == typeof(AppManager) ? "App" : "Ui";
        return Array.IndexOf(Layers, Layers.Contains(folder) ? folder : "feature");
    }

    /// <summary>
    /// Gives the type and all that it is built from: Dictionary&lt;string, Foo[]&gt; yields itself,
    /// string and Foo. Null and open type parameters yield nothing, so callers need not filter
    /// them.
    /// </summary>
    private static IEnumerable<Type> WithParts(Type? type) =>
        type == null || type.IsGenericParameter ? []
        : type.HasElementType ? WithParts(type.GetElementType())
        : type.GenericTypeArguments.SelectMany(WithParts).Prepend(type);

    private static IEnumerable<Type?> UsedBy(Type type)
    {
        var methods = type.GetMethods(Declared).Concat<MethodBase>(type.GetConstructors(Declared)).ToList();
        return [type.BaseType, .. type.GetInterfaces(), .. type.GetFields(Declared).Concat(methods.SelectMany(NamedIn)).Concat(methods).SelectMany(TypesOf)];
    }

    /// <summary>
    /// The declaring type is included because a static call may have only framework types in its
    /// signature. The generic arguments are needed for calls such as OpenPopup&lt;T&gt;(), where
    /// the popup's type appears nowhere else.
    /// </summary>
    private static IEnumerable<Type?> TypesOf(MemberInfo member) => member switch
    {
        Type type => [type],
        FieldInfo field => [field.DeclaringType, field.FieldType],
        MethodBase method =>
        [
            method.DeclaringType, (method as MethodInfo)?.ReturnType, .. method.GetParameters().Select(parameter => parameter.ParameterType),
            .. method.IsGenericMethod ? method.GetGenericArguments() : [],
        ],
        _ => [],
    };

    /// <summary>The types, fields and methods that a method's instructions name.</summary>
    private static IEnumerable<MemberInfo> NamedIn(MethodBase method)
    {
        // Abstract methods have no body and are read as empty.
        var body = method.GetMethodBody()?.GetILAsByteArray() ?? [];
        for (var at = 0; at < body.Length;)
        {
            var code = Codes[body[at] == 0xFE ? (short)(0xFE00 | body[at + 1]) : body[at]];
            at += code.Size;
            // Only these operands are tokens of members. The generic arguments of the type and the
            // method go along, because a token may refer to a type parameter that cannot be
            // resolved without them.
            if (code.OperandType is OperandType.InlineField or OperandType.InlineMethod or OperandType.InlineType or OperandType.InlineTok)
            {
                yield return method.Module.ResolveMember(
                    BitConverter.ToInt32(body, at), method.DeclaringType!.GetGenericArguments(), method.IsGenericMethod ? method.GetGenericArguments() : null)!;
            }
            // The step must match the operand exactly, or the next operand byte would be read as
            // an instruction. A switch with three targets takes 4 + 4 * 3 = 16 bytes; branches,
            // tokens and 32-bit numbers take the default of 4.
            at += code.OperandType switch
            {
                OperandType.InlineNone => 0,
                OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar => 1,
                OperandType.InlineVar => 2,
                OperandType.InlineI8 or OperandType.InlineR => 8,
                OperandType.InlineSwitch => 4 + 4 * BitConverter.ToInt32(body, at),
                _ => 4,
            };
        }
    }
}
