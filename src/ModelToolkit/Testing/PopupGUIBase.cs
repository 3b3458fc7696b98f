using System.Collections;
using System.Numerics;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;

namespace ModelToolkit.Testing;

/// <summary>
/// Panels that slide onto a dimmed screen, one at a time. The buttons of a panel call the three handlers, which run the actions that were
/// given with the panel.
/// </summary>
public abstract class PopupGUIBase : Component
{
    private const string Bounds = "PanelTopBounds", Dim = "ScreenDim";

    private readonly Dictionary<string, (Place Panel, Vector3 Home, Vector3 Slid)> popupPanels = [];
    private readonly Dictionary<string, double> panelSleepTimers = [];
    private SpawnedPopup? activePopup;
    private bool isClosing;

    /// <summary>The panels at their places off the screen. The child "PanelTopBounds" of each marks its upper edge.</summary>
    [field: Designed] public IReadOnlyList<SceneObject> AllPopupPanels { get; set; } = [];

    /// <summary>The layer with the panels and with the element "ScreenDim", which covers the screen.</summary>
    [field: Designed] public UiGroup PopupsCanvasGroup { get; set; } = null!;
    [field: Designed] public Curve TweenCurve { get; set; } = Curve.Smooth();
    [field: Designed] public float PanelTweenDuration { get; set; } = 0.3f;
    [field: Designed] public float TargetDimAlpha { get; set; } = 0.5f;
    [field: Designed] public float DimDuration { get; set; } = 0.3f;

    /// <summary>The least number of seconds between two shows of the same panel.</summary>
    [field: Designed] public float PopupSleepTime { get; set; }

    /// <summary>If true, the first button does nothing and the panel cannot be discarded.</summary>
    public bool InputLocked { get; set; }

    private Element ScreenDimmer => PopupsCanvasGroup.Object.Child(Dim)!.Get<Element>()!;

    /// <summary>Sets the texts of the panels.</summary>
    /// <param name="rootLanguagePath">Where the texts of the language are.</param>
    public abstract void LocalizePanels(string rootLanguagePath);

    /// <summary>Shows the panel, unless another one is shown or this one was shown a moment ago.</summary>
    /// <param name="interfaceLockHandler">Called if the panel is not shown; it also stands in for a missing first action.</param>
    /// <exception cref="MissingMemberException">There is no panel with this name.</exception>
    public Place ShowPopUpPanel(string panelName, bool ignoreSleepTimer = false, Action? interfaceLockHandler = null, Action? first = null,
        Action? second = null, Action<SceneObject>? third = null)
    {
        if (popupPanels.Count == 0) FindPanels();
        if (!popupPanels.TryGetValue(panelName, out var popup))
            ZEKOLogger.LogError<MissingMemberException>(ModelSDKLogCategories.PopupGUIBase,
                $"Couldn't find popup panel with name -> '{panelName}'");
        var isAsleep = !ignoreSleepTimer && panelSleepTimers.TryGetValue(panelName, out var shown) && Clock.Now - shown <= PopupSleepTime;
        if (activePopup is not null || isAsleep)
        {
            interfaceLockHandler?.Invoke();
            return popup.Panel;
        }
        activePopup = new(panelName, first ?? interfaceLockHandler, second, third);
        panelSleepTimers[panelName] = Clock.Now;
        Run(ShowPopUpPanelRoutine());
        return popup.Panel;
    }

    /// <summary>Closes the panel as its first button does. Returns false if there is nothing to close, or if it is locked.</summary>
    public bool DiscardPopup()
    {
        if (activePopup is null || isClosing || InputLocked) return false;
        FirstActionHandler(closesPopup: true);
        return true;
    }

    public virtual void FirstActionHandler(bool closesPopup)
    {
        if (!InputLocked) Act(activePopup?.First, closesPopup);
    }

    public virtual void SecondActionHandler(bool closesPopup) => Act(activePopup?.Second, closesPopup);
    public virtual void ThirdActionHandler(SceneObject someObj) => activePopup?.Third?.Invoke(someObj);

    protected virtual IEnumerator ShowPopUpPanelRoutine()
    {
        Run(ScreenDim(true));
        yield return Run(SlidePanel(slideIn: true));
        PopupsCanvasGroup.CatchesTouches = true;
    }

    protected virtual IEnumerator SlidePanel(bool slideIn)
    {
        var (panel, rest, slid) = popupPanels[activePopup!.PanelName];
        var (from, to) = slideIn ? (rest, slid) : (slid, rest);
        return Change(PanelTweenDuration,
            part => panel.Position = Vector3.Lerp(from, to, Math.Clamp(TweenCurve.At(part), 0, 1)));
    }

    private static IEnumerator Change(float duration, Action<float> show)
    {
        for (var elapsed = 0f; elapsed < duration; elapsed += (float)Clock.Delta)
        {
            show(elapsed / duration);
            yield return null;
        }
        show(1);
    }

    /// <summary>Runs the action, after the panel has left if it closes. A panel that is leaving already takes no more actions.</summary>
    private void Act(Action? action, bool closesPopup)
    {
        if (activePopup is null || isClosing) return;
        if (closesPopup) Run(HidePopUpPanelRoutine(action));
        else action?.Invoke();
    }

    private IEnumerator HidePopUpPanelRoutine(Action? callback)
    {
        isClosing = true;
        Run(ScreenDim(false));
        yield return Run(SlidePanel(slideIn: false));
        PopupsCanvasGroup.CatchesTouches = false;
        (activePopup, isClosing) = (null, false);
        callback?.Invoke();
    }

    private IEnumerator ScreenDim(bool state)
    {
        var dim = ScreenDimmer;
        dim.CatchesTouches = state;
        var (from, to) = state ? (0f, TargetDimAlpha) : (TargetDimAlpha, 0f);
        return Change(DimDuration, part => dim.Tint = dim.Tint.WithOpacity(from + (to - from) * part));
    }

    private void FindPanels()
    {
        foreach (var panel in AllPopupPanels)
        {
            var rest = panel.Place.Position;
            popupPanels[panel.Name] = (panel.Place, rest, new(rest.X, panel.Child(Bounds)!.Place.Position.Y - rest.Y, 0));
        }
    }

    private sealed record SpawnedPopup(string PanelName, Action? First, Action? Second, Action<SceneObject>? Third);
}
