using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Tracking;

namespace InstructionsPlatform.Callouts;

/// <summary>Tracks how often a help card is offered and opened, and how long it is open.</summary>
internal sealed class HelpFeatureUse(string name, Action<EventArgument> notify)
{
    private double? openedAt;

    public void Offered() => notify(TrackingEventFactory.TrackHelpFeatureButtonPresented(name));

    /// <param name="asked">Whether the builder has opened the card.</param>
    public void Opened(bool asked = true)
    {
        if (asked) notify(TrackingEventFactory.TrackHelpFeatureButtonClicked(name));
        openedAt = Clock.RealNow;
    }

    public void Closed()
    {
        if (openedAt is not { } since) return;
        openedAt = null;
        notify(TrackingEventFactory.TrackHelpFeatureTimeSpent(name, (float)(Clock.RealNow - since)));
    }
}
