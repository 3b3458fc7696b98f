using App.Configuration;
using App.UI.Navigation;
using App.Utility;
using Engine.Controls;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using ServiceSdk.Native;

namespace App.UI.Texts;

/// <summary>Opens the links in the text on the same object. A link's id is its address.</summary>
public sealed class ClickableLinks : Component, ITakesClicks
{
    /// <summary>The minimum time between two opened links, in seconds.</summary>
    private const float LimitDuration = 3;

    private readonly ButtonClickRateLimiter rateLimiter = new(null, LimitDuration);
    private OnlineHelpUtility onlineHelpUtility = null!;
    private BuildConfiguration buildConfiguration = null!;

    [field: Designed] public bool UseParentalGate { get; set; } = true;

    public void InjectDependencies(OnlineHelpUtility onlineHelpUtility, BuildConfiguration buildConfiguration) =>
        (this.onlineHelpUtility, this.buildConfiguration) = (onlineHelpUtility, buildConfiguration);

    void ITakesClicks.Clicked(Pointer pointer)
    {
        if (buildConfiguration.IsChineseAppStore() || Get<Label>()!.LinkAt(pointer.Position) is not { Length: > 0 } url
            || !rateLimiter.RegisterClick()) return;
        if (UseParentalGate) onlineHelpUtility.OpenUrlWithParentalGate(url).Unawaited();
        else WebBrowser.Open(url);
    }
}
