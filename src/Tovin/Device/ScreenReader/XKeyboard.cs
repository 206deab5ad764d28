/*
 * Turns a key of the toolkit into the symbol, code and modifier mask of X. The place in the key
 * table gives the code, and the X server's current state and layout give the symbol. Each
 * description opens and closes its own connection; only the lock bits are remembered from one call
 * to the next, so presses and releases must be passed in the order they happen.
 */
using System.Runtime.InteropServices;
using Avalonia.Input;
using static Avalonia.Input.PhysicalKey;

namespace Tovin.Device;

/// <summary>Names a key the way the X server does, which the toolkit keeps to itself.</summary>
internal sealed partial class XKeyboard
{
    private const string Library = "libX11.so.6";
    private const uint CoreKeyboard = 0x100;
    /// <summary>
    /// X codes are the kernel's plus 8: Escape has index 1 in the table and code 9, A has index 30
    /// and code 38.
    /// </summary>
    private const int FirstCode = 8;
    private const int CapsLockMask = 2;
    private const int NumLockMask = 16;
    private const int AltGrMask = 128;

    /// <summary>The keys in the order of the kernel's codes.</summary>
    private static readonly PhysicalKey[] Keys =
    [
        None, Escape, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Digit0, Minus, Equal, Backspace,
        Tab, Q, W, E, R, T, Y, U, I, O, P, BracketLeft, BracketRight, Enter,
        ControlLeft, A, S, D, F, G, H, J, K, PhysicalKey.L, Semicolon, Quote, Backquote,
        ShiftLeft, Backslash, Z, X, C, V, B, N, M, Comma, Period, Slash, ShiftRight, NumPadMultiply, AltLeft, Space, CapsLock,
        F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, NumLock, ScrollLock,
        NumPad7, NumPad8, NumPad9, NumPadSubtract, NumPad4, NumPad5, NumPad6, NumPadAdd, NumPad1, NumPad2, NumPad3, NumPad0, NumPadDecimal,
        None, Lang5, IntlBackslash, F11, F12, IntlRo, Lang3, Lang4, PhysicalKey.Convert, KanaMode, NonConvert, None,
        NumPadEnter, ControlRight, NumPadDivide, PrintScreen, AltRight, None,
        Home, ArrowUp, PageUp, ArrowLeft, ArrowRight, End, ArrowDown, PageDown, Insert, Delete,
        None, AudioVolumeMute, AudioVolumeDown, AudioVolumeUp, Power, NumPadEqual, None, Pause, None, NumPadComma, Lang1, Lang2, IntlYen,
        MetaLeft, MetaRight, ContextMenu,
    ];

    /// <summary>
    /// Lock bits as of the last stroke that was not the press of a lock key.
    /// </summary>
    private int _locks;

    /// <summary>None for a key that has no code, and without an X server.</summary>
    public (int symbol, short code, short modifiers)? Describe(KeyStroke stroke)
    {
        // Gaps in the table are None, and a search for None finds index 0. An unlisted key gives
        // -1, so both fail the test for a positive index.
        var index = Array.IndexOf(Keys, stroke.key);
        var display = index > 0 ? XOpenDisplay(0) : 0; // a connection that is kept would not learn of another layout
        if (display == 0)
            return null;
        XkbGetState(display, CoreKeyboard, out var state);
        if (!stroke.isPress || stroke.key is not (CapsLock or NumLock)) // a lock key is told with the state before it
            _locks = state.modifiers & (CapsLockMask | NumLockMask);
        // Held keys come from the stroke, the locks from the field, and AltGr from the server, as
        // MaskOf has no bit for it. Shift with Caps Lock on gives 1 | 2 = 3.
        var modifiers = MaskOf(stroke.modifiers) | _locks | state.modifiers & AltGrMask;
        // The layout group sits above the modifier bits, from bit 13: Shift in the second layout
        // asks with 1 + 8192 = 8193. The mask that is returned leaves the group out.
        XkbLookupKeySym(display, (byte)(FirstCode + index), (uint)(modifiers | state.group << 13), out _, out var symbol);
        XCloseDisplay(display);
        return ((int)symbol, (short)(FirstCode + index), (short)modifiers);
    }

    /// <summary>
    /// The bits are those of an X modifier mask, so Control with Shift gives 5.
    /// </summary>
    private static int MaskOf(KeyModifiers held) =>
        (held.HasFlag(KeyModifiers.Shift) ? 1 : 0) | (held.HasFlag(KeyModifiers.Control) ? 4 : 0)
        | (held.HasFlag(KeyModifiers.Alt) ? 8 : 0) | (held.HasFlag(KeyModifiers.Meta) ? 64 : 0);

    /// <summary>
    /// A name of 0 lets the library take the display from the DISPLAY variable; the result is 0
    /// when it cannot connect.
    /// </summary>
    [LibraryImport(Library)]
    private static partial nint XOpenDisplay(nint name);

    [LibraryImport(Library)]
    private static partial void XCloseDisplay(nint display);

    [LibraryImport(Library)]
    private static partial void XkbGetState(nint display, uint device, out State state);

    [LibraryImport(Library)]
    private static partial void XkbLookupKeySym(nint display, byte code, uint modifiers, out uint used, out nuint symbol);

    /// <summary>
    /// The library fills the whole 18-byte record, so the size must stay although just two bytes
    /// are read; a smaller one would let it write past the end.
    /// </summary>
    [StructLayout(LayoutKind.Explicit, Size = 18)]
    private struct State
    {
        [FieldOffset(0)]
        public byte group;

        /// <summary>
        /// The modifiers in effect, whether held, latched or locked.
        /// </summary>
        [FieldOffset(6)]
        public byte modifiers;
    }
}
