using System.Runtime.InteropServices;

namespace Tovin.Device;

/// <summary>What the toolkit leaves out of its talk with a Linux window manager.</summary>
internal static partial class XWindow
{
    private const string Library = "libX11.so.6";
    private const string ActiveWindow = "_NET_ACTIVE_WINDOW";
    private const int ClientMessage = 33;
    private const int PropertyAppend = 2;
    private const nint PropertyChanges = 1 << 22;
    private const nint ForWindowManager = 1 << 19 | 1 << 20;
    private const nint Application = 1;

    /// <summary>
    /// Asks for the front and the keyboard. Window managers turn away whoever asks with an older time than that of the user's
    /// last key or click, and the toolkit asks with that of the last one in this window.
    /// </summary>
    /// <param name="other">A window of another program, which is to have them instead.</param>
    /// <returns>False without an X server.</returns>
    public static bool Activate(nint window, nint? other = null)
    {
        var display = XOpenDisplay(0);
        if (display == 0)
            return false;
        var request = new Event
        {
            type = ClientMessage,
            window = other ?? window,
            name = XInternAtom(display, ActiveWindow, false),
            format = 32,
            source = Application,
            time = ReadTime(display, window),
        };
        XSendEvent(display, XDefaultRootWindow(display), false, ForWindowManager, ref request);
        XCloseDisplay(display);
        return true;
    }

    /// <summary>The window that has the keyboard, of whatever program; 0 for none.</summary>
    public static nint FindActive()
    {
        var display = XOpenDisplay(0);
        if (display == 0)
            return 0;
        var name = XInternAtom(display, ActiveWindow, false);
        XGetWindowProperty(display, XDefaultRootWindow(display), name, 0, 1, false, 0, out _, out _, out var count, out _, out var value);
        var active = count > 0 ? Marshal.ReadIntPtr(value) : 0;
        if (value != 0)
            XFree(value);
        XCloseDisplay(display);
        return active;
    }

    /// <summary>The server tells its time with every change of a property, also with one that appends nothing.</summary>
    private static nint ReadTime(nint display, nint window)
    {
        XSelectInput(display, window, PropertyChanges);
        XChangeProperty(display, window, XInternAtom(display, "_TOVIN_TIME", false), XInternAtom(display, "CARDINAL", false), 32, PropertyAppend, 0, 0);
        XWindowEvent(display, window, PropertyChanges, out var change);
        return change.propertyTime;
    }

    [LibraryImport(Library)]
    private static partial nint XOpenDisplay(nint name);

    [LibraryImport(Library)]
    private static partial void XCloseDisplay(nint display);

    [LibraryImport(Library)]
    private static partial nint XDefaultRootWindow(nint display);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint XInternAtom(nint display, string name, [MarshalAs(UnmanagedType.Bool)] bool onlyIfExists);

    [LibraryImport(Library)]
    private static partial void XSelectInput(nint display, nint window, nint events);

    [LibraryImport(Library)]
    private static partial void XChangeProperty(nint display, nint window, nint name, nint type, int format, int mode, nint data, int count);

    [LibraryImport(Library)]
    private static partial int XGetWindowProperty(nint display, nint window, nint name, nint offset, nint length, [MarshalAs(UnmanagedType.Bool)] bool deletes,
        nint wantedType, out nint type, out int format, out nint count, out nint left, out nint value);

    [LibraryImport(Library)]
    private static partial void XFree(nint data);

    [LibraryImport(Library)]
    private static partial void XWindowEvent(nint display, nint window, nint events, out Event happened);

    [LibraryImport(Library)]
    private static partial void XSendEvent(nint display, nint window, [MarshalAs(UnmanagedType.Bool)] bool propagates, nint events, ref Event sent);

    /// <summary>A message of a client, or the change of a property: they share their beginning.</summary>
    [StructLayout(LayoutKind.Explicit, Size = 192)]
    private struct Event
    {
        [FieldOffset(0)]
        public int type;

        [FieldOffset(32)]
        public nint window;

        [FieldOffset(40)]
        public nint name;

        [FieldOffset(48)]
        public int format;

        [FieldOffset(48)]
        public nint propertyTime;

        [FieldOffset(56)]
        public nint source;

        [FieldOffset(64)]
        public nint time;
    }
}
