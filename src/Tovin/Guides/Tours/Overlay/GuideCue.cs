using Avalonia.Controls;

namespace Tovin.Guides;

/// <summary>What the overlay shows of one step.</summary>
internal sealed record GuideCue(string title, string text, Control[] targets, AppGuide.Advance advance, GuideCharacter.Pose pose);
