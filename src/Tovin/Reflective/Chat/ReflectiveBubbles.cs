using Avalonia.Input;

namespace Tovin.Reflective;

/// <summary>The messages of a talk. Tab goes into them, because a proposal has buttons.</summary>
public class ReflectiveBubbles : MessageList<ReflectiveMessage>
{
    public ReflectiveBubbles() => KeyboardNavigation.SetTabNavigation(this, KeyboardNavigationMode.Continue);
}
