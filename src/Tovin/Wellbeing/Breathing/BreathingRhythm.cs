namespace Tovin.Wellbeing;

/// <summary>The seconds of one breath: in, held, out, and a rest.</summary>
public sealed record BreathingRhythm(double inhaleDuration = 5, double holdFullDuration = 0, double exhaleDuration = 5, double holdEmptyDuration = 0)
{
    public double cycleLength => inhaleDuration + holdFullDuration + exhaleDuration + holdEmptyDuration;

    /// <summary>How full the lungs are, from 0 to 1, some seconds after the first breath began.</summary>
    public double GetFill(double seconds)
    {
        var elapsed = cycleLength > 0 ? seconds % cycleLength : 0;
        var exhaling = elapsed - inhaleDuration - holdFullDuration;
        return elapsed < inhaleDuration ? Smooth(elapsed / inhaleDuration)
            : exhaling < 0 ? 1
            : exhaling < exhaleDuration ? 1 - Smooth(exhaling / exhaleDuration)
            : 0;
    }

    /// <summary>Whether the breath is going in, or is held with full lungs.</summary>
    public bool IsIn(double seconds) => seconds % cycleLength < inhaleDuration + holdFullDuration;

    private static double Smooth(double t) => t * t * (3 - 2 * t);
}
