using System.Diagnostics.CodeAnalysis;
using Engine.Injection;
using Engine.Objects;
using Foundation.Logging;

namespace App.UI.Navigation.Transitions;

/// <summary>Offers objects to the timelines of other screens until it is destroyed.</summary>
public sealed class TimelineLocalBindingContainer : Component
{
    private TimelineGlobalBindingContainer globalBindingContainer = null!;

    [field: Designed] public TimelineBindingTarget[] TimelineBindingTargets { get; set; } = [];

    public void InjectDependencies(TimelineGlobalBindingContainer globalBindingContainer)
    {
        this.globalBindingContainer = globalBindingContainer;
        globalBindingContainer.AddLocalBindingContainer(this);
    }

    public bool TryGetValue(string streamName, [NotNullWhen(true)] out TimelineBindingTarget? value)
    {
        value = Array.Find(TimelineBindingTargets, target => target.BindingTrackId == streamName);
        return value is not null;
    }

    protected override void Destroyed() => globalBindingContainer.RemoveLocalBindingContainer(this);
}

/// <summary>The objects that all timelines of the app can animate: the sound of the user interface and the fading image.</summary>
public sealed class TimelineGlobalBindingContainer : Component
{
    private readonly IMoskLogger logger = new MoskLogger<TimelineGlobalBindingContainer>();
    private readonly List<TimelineLocalBindingContainer> localBindingContainerList = [];

    [field: Designed] public TimelineBindingTarget? AudioBindingTarget { get; set; }
    [field: Designed] public TimelineBindingTarget? FadeLayerImageBindingTarget { get; set; }

    public void AddLocalBindingContainer(TimelineLocalBindingContainer container)
    {
        if (localBindingContainerList.Contains(container)) logger.Warning($"{container.Name} already exists in list!");
        else localBindingContainerList.Add(container);
    }

    public void RemoveLocalBindingContainer(TimelineLocalBindingContainer container)
    {
        if (!localBindingContainerList.Remove(container)) logger.Warning($"{container.Name} doesn't exist in list!");
    }

    public bool TryGetValue(string streamName, [NotNullWhen(true)] out TimelineBindingTarget? value)
    {
        foreach (var container in localBindingContainerList)
            if (container.TryGetValue(streamName, out value)) return true;
        value = AudioBindingTarget?.BindingTrackId == streamName ? AudioBindingTarget
            : FadeLayerImageBindingTarget?.BindingTrackId == streamName ? FadeLayerImageBindingTarget : null;
        return value is not null;
    }
}

internal sealed class TimelineInstaller : Installer
{
    public override void InstallBindings() => Bind<TimelineGlobalBindingContainer>().FromFound();
}
