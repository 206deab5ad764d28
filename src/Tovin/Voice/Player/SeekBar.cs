using Avalonia.Automation;
using Avalonia.Automation.Peers;
using Avalonia.Automation.Provider;
using Avalonia.Controls;

namespace Tovin.Voice;

/// <summary>A slider from 0 to 1 that moves by itself. A screen reader hears only of the user's moves: it would count along without end.</summary>
public sealed class SeekBar : Slider
{
    protected override Type StyleKeyOverride => typeof(Slider);

    protected override AutomationPeer OnCreateAutomationPeer() => new Peer(this);

    /// <summary>A slider of whole percents.</summary>
    private sealed class Peer : ControlAutomationPeer, IRangeValueProvider
    {
        private readonly SeekBar _bar;

        public Peer(SeekBar bar)
            : base(bar)
        {
            _bar = bar;
            bar.OnUserChange(_ => RaisePropertyChangedEvent(RangeValuePatternIdentifiers.ValueProperty, null, Value));
        }

        public bool IsReadOnly => false;

        public double Minimum => 0;

        public double Maximum => 100;

        public double Value => Math.Round(_bar.Value * Maximum);

        public double SmallChange => _bar.SmallChange * Maximum;

        public double LargeChange => _bar.LargeChange * Maximum;

        public void SetValue(double value) => _bar.Value = value / Maximum;

        protected override AutomationControlType GetAutomationControlTypeCore() => AutomationControlType.Slider;
    }
}
