using Tovin.Foundation;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Debugging;

/// <summary>Logs when its object is switched on and off.</summary>
public sealed class EnableDisableLogger : Behaviour
{
    protected override void OnEnabled() => AppLog.Info("[DEBUG TRIGGER] OnEnabled : " + name);

    protected override void OnDisabled() => AppLog.Info("[DEBUG TRIGGER] OnDisabled : " + name);
}
