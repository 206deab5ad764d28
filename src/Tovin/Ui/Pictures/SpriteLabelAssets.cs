using FluentIcons.Common;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Ui;

/// <summary>A list of choices that each have a name in the data, a picture, a text and a colour.</summary>
public sealed class SpriteLabelAssets(params SpriteLabelAssets.SpriteLabel[] entries)
{
    /// <summary>The choice that says nothing.</summary>
    public const string NONE = "None";

    /// <summary>In groups of three: mood, form, stress. "None" stands last, outside the groups.</summary>
    public static SpriteLabelAssets emotions { get; } = new(
        new("Happy", Symbol.EmojiSmileSlight, "Emotion_Happy", SkinColorDefinitions.Palette4_500, SkinColorDefinitions.Palette4_100),
        new("Neutral", Symbol.EmojiMeh, "Emotion_Neutral", SkinColorDefinitions.Palette4_500, SkinColorDefinitions.Palette4_100),
        new("Sad", Symbol.EmojiSad, "Emotion_Sad", SkinColorDefinitions.Palette4_500, SkinColorDefinitions.Palette4_100),
        new("Fit", Symbol.Battery10, "Emotion_Fit", SkinColorDefinitions.Palette3_500, SkinColorDefinitions.Palette3_100),
        new("Average", Symbol.Battery6, "Emotion_Average", SkinColorDefinitions.Palette3_500, SkinColorDefinitions.Palette3_100),
        new("Tired", Symbol.Battery3, "Emotion_Tired", SkinColorDefinitions.Palette3_500, SkinColorDefinitions.Palette3_100),
        new("Relaxed", Symbol.WeatherSunny, "Emotion_Relaxed", SkinColorDefinitions.Palette2_500, SkinColorDefinitions.Palette2_100),
        new("Tense", Symbol.WeatherCloudy, "Emotion_Tense", SkinColorDefinitions.Palette2_500, SkinColorDefinitions.Palette2_100),
        new("Stressed", Symbol.WeatherThunderstorm, "Emotion_Stressed", SkinColorDefinitions.Palette2_500, SkinColorDefinitions.Palette2_100),
        new(NONE, Symbol.CircleHint, "Emotion_None", SkinColorDefinitions.Neutral_500, SkinColorDefinitions.Neutral_100));

    /// <summary>Whether a person is open to talk.</summary>
    public static SpriteLabelAssets availabilities { get; } = new(
        new("Open", Symbol.Chat, "Talk_Open", SkinColorDefinitions.Success, SkinColorDefinitions.Palette4_050),
        new("WrittenOnly", Symbol.CommentText, "Talk_WrittenOnly", SkinColorDefinitions.Warning, SkinColorDefinitions.Palette3_050),
        new("Close", Symbol.ChatOff, "Talk_Close", SkinColorDefinitions.Neutral_500, SkinColorDefinitions.Neutral_050),
        new(NONE, Symbol.ChatEmpty, "Talk_None", SkinColorDefinitions.Neutral_400, SkinColorDefinitions.Neutral_050));

    public IReadOnlyList<SpriteLabel> list { get; } = entries;

    public SpriteLabel? GetSpriteLabelFromName(string? name) => list.FirstOrDefault(entry => entry.name == name);

    /// <summary>One choice: the name that the data holds, its icon, text id, colour, and the ground that the colour is read on.</summary>
    public sealed record SpriteLabel(string name, Symbol sprite, string label, SkinColorDefinitions color, SkinColorDefinitions ground);
}
