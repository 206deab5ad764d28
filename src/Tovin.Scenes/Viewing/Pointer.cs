using System.Numerics;
using System.Runtime.CompilerServices;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Viewing;

public enum PointerButton { Primary, Secondary }

/// <summary>The pointer as a scene sees it. The host tells it what happens between two frames; the next frame finds it.</summary>
public sealed class Pointer
{
    private static readonly ConditionalWeakTable<Scene, Pointer> s_pointers = [];

    private readonly Scene _scene;
    private readonly int[] _pressFrames = [-1, -1];
    private readonly int[] _releaseFrames = [-1, -1];

    private Pointer(Scene scene) => _scene = scene;

    /// <summary>In pixels from the lower left corner. Not a number until the pointer was seen.</summary>
    public Vector3 position { get; set; } = new(float.NaN, float.NaN, 0);

    /// <summary>Whether it is over a control that lies above the scene.</summary>
    public bool isOverInterface { get; set; }

    public static Pointer Of(Scene scene) => s_pointers.GetValue(scene, owner => new Pointer(owner));

    public void Press(PointerButton button) => _pressFrames[(int)button] = _scene.frameCount + 1;

    public void Release(PointerButton button) => _releaseFrames[(int)button] = _scene.frameCount + 1;

    public bool WasPressedThisFrame(PointerButton button) => _pressFrames[(int)button] == _scene.frameCount;

    public bool WasReleasedThisFrame(PointerButton button) => _releaseFrames[(int)button] == _scene.frameCount;
}
