using System.Globalization;

namespace Tovin.Voice;

public sealed partial class TovinTTSService
{
    public enum TTSBackend
    {
        /// <summary>Computed on this computer.</summary>
        Piper = 1,

        /// <summary>Can be downloaded, but does not speak yet.</summary>
        Kokoro = 2,

        /// <summary>Rendered by the server.</summary>
        Edge = 3,
    }

    public enum Gender
    {
        Male = 0,
        Female = 1,
        Neutral = 2,
    }

    public static Gender ParseGender(string? gender) => gender?.ToLowerInvariant() switch
    {
        "female" => Gender.Female,
        "neutral" => Gender.Neutral,
        _ => Gender.Male,
    };

    /// <summary>A voice that can be asked to speak.</summary>
    public sealed class TTSVoiceEntry
    {
        /// <summary>Also the stem of its files.</summary>
        public required string id { get; init; }

        public required TTSBackend backend { get; init; }

        /// <summary>The text id of its name; without one it is named by gender and number.</summary>
        public string displayKey { get; init; } = "";

        public int displayIndex { get; init; }

        public Gender gender { get; init; }

        /// <summary>In lower case, such as "fr".</summary>
        public string language { get; init; } = "";

        public PiperVoice? piperVoice { get; init; }

        public KokoroVoice? kokoroVoice { get; init; }

        /// <summary>Which speaker of a model with several; may be empty.</summary>
        public string piperSpeakerId { get; init; } = "";

        public string renderUrl { get; init; } = "";

        public bool isRemote => backend == TTSBackend.Edge;

        public bool HasVoiceData => backend switch
        {
            TTSBackend.Piper => piperVoice != null,
            TTSBackend.Kokoro => kokoroVoice != null,
            _ => renderUrl != "",
        };

        internal long? speakerId => long.TryParse(piperSpeakerId, CultureInfo.InvariantCulture, out var number) ? number : null;
    }
}
