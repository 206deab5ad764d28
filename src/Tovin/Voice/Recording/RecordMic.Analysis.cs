/*
 * Measures the loudness of clips, scales and trims them and turns them into WAV bytes, without
 * touching the recorder's own state. A finished recording passes through Normalize before it is
 * kept, and through TrimSilence each time it is played. Both give back the very clip they got when
 * they find only silence, and otherwise build a new one, so the samples passed in stay unchanged.
 */
using static System.FormattableString;

namespace Tovin.Voice;

// Measures and shapes clips. A count of 0 stands for all samples.
public sealed partial class RecordMic
{
    /// <summary>
    /// Keeps Normalize from dividing by almost zero, and the logarithm in LogPeak from minus
    /// infinity: its floor is -140 dBFS.
    /// </summary>
    private const float Nothing = 0.0000001f;

    public static float MeasurePeak(Clip? clip, int maxCount = 0)
    {
        var peak = 0f;
        // No clip and an empty clip both give a peak of 0.
        foreach (var sample in clip != null ? Head(clip, maxCount) : [])
            peak = Math.Max(peak, Math.Abs(sample));
        return peak;
    }

    /// <summary>Raises a quiet clip and lowers a loud one. A silent one stays as it is.</summary>
    public static Clip Normalize(Clip clip, float targetPeak)
    {
        var peak = MeasurePeak(clip);
        if (peak < Nothing)
        {
            AppLog.Warning("Normalize: silent");
            return clip;
        }
        // A peak of 0.19 with a target of 0.95 gives a gain of 5.
        var gain = targetPeak / peak;
        AppLog.Info(Invariant($"Normalized by x{gain:0.00} (old peak={peak:0.000})"));
        return new Clip(Array.ConvertAll(clip.samples, sample => sample * gain), clip.channels, clip.rate);
    }

    /// <summary>Cuts between whole frames, or left and right would change places.</summary>
    public static Clip TrimSilence(Clip clip, float threshold)
    {
        // Once a last audible sample is found there is a first one too, so the start below lies
        // within the clip.
        var last = Array.FindLastIndex(clip.samples, sample => Math.Abs(sample) >= threshold);
        if (last < 0)
        {
            AppLog.Warning("TrimSilence: all silence.");
            return clip;
        }
        // Rounds outwards to whole frames. In stereo, with samples 5 to 8 audible, start is 5 / 2
        // = 2 and end 8 / 2 + 1 = 5, which keeps samples 4 to 9.
        var (start, end) = (FindFirstAudibleSample(clip, threshold) / clip.channels, Math.Min(last / clip.channels + 1, clip.frames));
        AppLog.Info(Invariant($"TrimSilence -{(double)start / clip.rate:0.000}s head, -{(double)(clip.frames - end) / clip.rate:0.000}s tail"));
        return new Clip(clip.samples[(start * clip.channels)..(end * clip.channels)], clip.channels, clip.rate);
    }

    /// <summary>The number of samples when there is none.</summary>
    public static int FindFirstAudibleSample(Clip clip, float threshold) =>
        Array.FindIndex(clip.samples, sample => Math.Abs(sample) >= threshold) is >= 0 and var first ? first : clip.samples.Length;

    /// <summary>Listens to the first second only.</summary>
    public static bool HasAudibleContent(Clip clip, float minPeak)
    {
        var peak = MeasurePeak(clip, sampleRate);
        AppLog.Info(Invariant($"Peak: {peak:0.0000}"));
        return peak >= minPeak;
    }

    public static void LogPeak(Clip? clip, string label, int count)
    {
        if (clip == null)
        {
            AppLog.Warning(label + ": null clip");
            return;
        }
        // Average throws on an empty sequence; the single 0 put in its place makes the rms 0.
        var rms = Math.Sqrt(Head(clip, count).ToArray().DefaultIfEmpty().Average(sample => (double)sample * sample));
        AppLog.Info(Invariant($"{label}: peak={MeasurePeak(clip, count):0.0000}, rms={rms:0.0000} ({20 * Math.Log10(Math.Max(rms, Nothing)):0.0} dBFS)"));
    }

    /// <summary>
    /// Rounds towards zero, unlike WavSerializer.Write: a sample of 0.5 is 16383.5 and becomes
    /// 16383 here, 16384 there.
    /// </summary>
    public static byte[] AudioClipToWav(Clip clip) => WavSerializer.ToBytes(clip, MidpointRounding.ToZero);

    private static ReadOnlySpan<float> Head(Clip clip, int count) => count > 0 && count < clip.samples.Length ? clip.samples.AsSpan(0, count) : clip.samples;
}
