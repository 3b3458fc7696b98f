/*
 * Turns calls from test drivers into debug request objects and passes them to one registered
 * handler, which answers for the running instructions. A query goes through Ask, which unpacks a
 * typed answer, and a command goes through Send. The handler has to be set with SetDebugHandler
 * first; until then both helpers yield null or a default value, and nothing throws. Variants that
 * take names as strings first resolve them to types and then call the typed methods. The debug
 * button, the camera settings and the stored panel state bypass the handler and work on the scene
 * or the saved settings directly.
 */
using System.Runtime.CompilerServices;
using Engine;
using Engine.Maths;
using Engine.Objects;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome.Attention;
using InstructionsPlatform.Chrome.LoadingScreen;
using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.Moments;
using InstructionsPlatform.Moments.Bags;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Settings;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;
using InstructionsPlatform.TimelineView;

namespace InstructionsPlatform.Experience.Testing;

public interface IDebugHandlerRegister
{
    /// <summary>
    /// Replaces the handler set before, so a single one receives the requests at any time.
    /// </summary>
    void SetDebugHandler(IDebugRequestHandler handler);
}

/// <summary>
/// The interface for test drivers: it reads and changes the state of the instructions. Only programs for developers have it.
/// While no instructions are open, queries return empty results and commands do nothing.
/// </summary>
public sealed partial class TestingInterface : Component, IDebugHandlerRegister
{
    /// <summary>
    /// Null until SetDebugHandler is called. Send checks this, so the methods built on it need no
    /// check of their own.
    /// </summary>
    private IDebugRequestHandler? debugRequesterHandler;

    /// <summary>
    /// The static property would otherwise keep pointing to an old component after the static state
    /// has been cleared, and Open would return that one instead of creating another.
    /// </summary>
    static TestingInterface() => StaticState.Cleared += static () => Instance = null;

    /// <summary>
    /// Set in Created and cleared in Destroyed, so it follows the life of the component.
    /// </summary>
    public static TestingInterface? Instance { get; private set; }

    /// <summary>Returns the existing instance, or creates one that is kept when scenes change.</summary>
    public static TestingInterface Open() => Instance ?? new SceneObject(nameof(TestingInterface)).Add<TestingInterface>();

    public void SetDebugHandler(IDebugRequestHandler handler) => debugRequesterHandler = handler;

    protected override void Created()
    {
        // Open looks at Instance before it adds a component, so this branch catches components
        // that were added in another way.
        if (Instance is not null)
        {
            // Destroys the whole scene object, not just this component. The return matters:
            // without it the duplicate would take over Instance and be kept across scenes.
            Object.Destroy();
            return;
        }
        Instance = this;
        Scenes.Keep(Object);
    }

    protected override void Destroyed()
    {
        // A duplicate that Created rejected also ends here. The comparison keeps it from clearing
        // the reference to the instance that stays.
        if (Instance == this) Instance = null;
    }

    // Visibility of controls. A type can be the class of a control or one of its base classes; the type of the parent is optional.

    public bool IsControlActive(Type controlType, Type? parentControlType = null) =>
        Ask<bool>(new DebugRequestControlStatus { Type = controlType, ParentType = parentControlType });

    /// <summary>
    /// True means that the handler returned a response, not that the control was found or has
    /// changed. Use IsControlActive to check the effect.
    /// </summary>
    public bool SetControlState(Type controlType, Type? parentControlType, bool enable, bool immediate) =>
        Send(new DebugRequestControlSetState
        {
            Type = controlType,
            ParentType = parentControlType,
            Enable = enable,
            Immediate = immediate,
        }) is not null;

    public IControl? GetControlActiveInstance(Type controlType, Type? parentControlType = null) =>
        Ask<IControl>(new DebugRequestControlActiveInstance { Type = controlType, ParentType = parentControlType });

    public Presentation? GetPresentationActiveInstance(Type controlType, Type? parentControlType = null) =>
        Ask<Presentation>(new DebugRequestPresentationActiveInstance { Type = controlType, ParentType = parentControlType });

    /// <summary>
    /// Names must be full type names, namespace included, with exact case. An unknown control name
    /// gives false, just like an inactive control. An unknown parent name becomes null, so the
    /// request is then sent as if no parent had been given.
    /// </summary>
    public bool IsControlActiveString(string controlTypeString, string parentControlTypeString = "") =>
        FindType<IControl>(controlTypeString) is { } type && IsControlActive(type, FindType<IControl>(parentControlTypeString));

    /// <summary>
    /// False if the control name is unknown or the handler gives no response. An unknown parent
    /// name does not stop the call; it drops the restriction to that parent.
    /// </summary>
    public bool SetControlStateString(string controlTypeString, string parentControlTypeString, bool enable, bool immediate) =>
        FindType<IControl>(controlTypeString) is { } type
            && SetControlState(type, FindType<IControl>(parentControlTypeString), enable, immediate);

    public bool IsTimelineViewActive() => IsControlActive(typeof(BaseTimelineViewControl));
    public bool IsLoadingScreenActive() => IsControlActive(typeof(LoadingScreenControl));
    public bool IsEopControlActive() => IsControlActive(typeof(ElementOverviewControl));
    public bool SetEopControlState(bool enable) => SetControlState(typeof(ElementOverviewControl), null, enable, immediate: true);
    public bool IsStepNavigationControlActive() => IsControlActive(typeof(StepNavigationControl));
    public bool SetStepNavigationControlState(bool enable) => SetControlState(typeof(StepNavigationControl), null, enable, immediate: true);
    /// <summary>
    /// The parent type limits the request to the top panel that belongs to the timeline view.
    /// </summary>
    public bool IsTopPanelControlTimelineViewControlActive() => IsControlActive(typeof(TopPanelControl), typeof(BaseTimelineViewControl));
    public bool SetTopPanelControlTimelineViewControlState(bool enable) =>
        SetControlState(typeof(TopPanelControl), typeof(BaseTimelineViewControl), enable, immediate: true);

    /// <summary>Shows or hides all controls around the model except the parts panel.</summary>
    public void SetUiState(bool show)
    {
        SetTopPanelControlTimelineViewControlState(show);
        SetControlState(typeof(AttentionPanelControl), null, show, immediate: true);
        SetStepNavigationControlState(show);
    }

    /// <summary>Sends the control a message as if it came from a child.</summary>
    public void SendControlEventArgument(Type controlType, Type? parentControlType, EventArgument eventArgument) =>
        Send(new DebugRequestControlSendEventArgument
        {
            Type = controlType,
            ParentType = parentControlType,
            EventArgument = eventArgument,
        });

    /// <summary>
    /// Sends a message given by the name of its class. Only message classes of the instructions without parameters are
    /// supported.
    /// </summary>
    public void SendControlEventArgumentString(string controlTypeString, string parentControlTypeString, string eventArgumentTypeString)
    {
        // The checks run before creation, so that a bad name ends in a logged error and not in an
        // exception. Abstract classes and those without a public parameterless constructor cannot
        // be created here. Classes marked as having required members are refused because creation
        // by reflection would leave those members unset. An unknown parent name is not reported.
        if (FindType<IControl>(controlTypeString) is not { } control) EngineLog.Error($"Could not find type {controlTypeString}");
        else if (FindType<EventArgument>(eventArgumentTypeString) is not { } type)
            EngineLog.Error($"Could not find type {eventArgumentTypeString}");
        else if (type.IsAbstract || type.GetConstructor([]) is null || type.IsDefined(typeof(RequiredMemberAttribute), inherit: true))
            EngineLog.Error($"Could not create instance of type {eventArgumentTypeString}");
        else SendControlEventArgument(control, FindType<IControl>(parentControlTypeString), (EventArgument)Activator.CreateInstance(type)!);
    }

    // Pop-ups.

    public bool HasActivePopup() => Ask<bool>(new DebugRequestHasActivePopup());
    /// <summary>
    /// Empty both for no pop-up and for one without a description; HasActivePopup tells them apart.
    /// </summary>
    public string GetActivePopupDescription() => Ask<string>(new DebugRequestActivePopupDescription()) ?? "";
    public void ClosePopUp() => Send(new DebugRequestClosePopup());
    public void PrimaryActionPopUp() => Send(new DebugRequestPrimaryPopupAction());
    public void SecondaryActionPopUp() => Send(new DebugRequestSecondaryPopupAction());

    // Steps.

    public void JumpToStep(string stepName) => Send(new DebugRequestGoToStep { StepName = stepName });
    public void ClickNextStepButton() => Send(new DebugRequestClickNextStepButton());
    public string GetCurrentStepInfoName() => Step?.Name ?? "";
    public string GetCurrentStepInfoId() => Step?.Id ?? "";

    /// <summary>The index from 0, or −1 if no model is shown.</summary>
    public int GetCurrentStepIndex() => Step?.IndexInCurrentTimeline ?? -1;
    public bool IsLastSubBuildStep() => Step is { IsLastInCurrentTimeline: true };
    /// <summary>
    /// Returns the Id of the set, despite the method's name.
    /// </summary>
    public string GetCurrentSkuName() => Ask<SkuInfo>(new DebugRequestCurrentSkuInfo())?.Id ?? "";
    public string GetCurrentSubModelName() => Ask<SubModelInfo>(new DebugRequestCurrentSubModel())?.Name ?? "";
    public string GetCurrentSubModelVXID() => Ask<SubModelInfo>(new DebugRequestCurrentSubModel())?.VxId ?? "";
    public string GetCurrentPathName() => Ask<string>(new DebugRequestCurrentPath()) ?? "";
    /// <summary>
    /// Only a transition that reports itself as not completed gives false. No transition, or no
    /// handler, counts as finished, so a test that waits for this does not hang.
    /// </summary>
    public bool IsStepTransitionFinished() => Ask<ITransition>(new DebugRequestCurrentTransition()) is not { IsCompleted: false };
    /// <summary>
    /// Sends a new request at each access. Two calls in a row, such as for the name and then the
    /// id, can therefore describe different steps if the step changes in between.
    /// </summary>
    private BiStep? Step => Ask<BiStep>(new DebugRequestCurrentStepInfo());

    // The parts of the step.

    public IElementOverviewControl? GetEopWidgetController() =>
        GetControlActiveInstance(typeof(ElementOverviewControl)) as IElementOverviewControl;
    /// <summary>
    /// Falls back to Open when there is no panel, while IsEopOpen is false in that case. Use
    /// IsEopOpen to learn whether an open panel is really there.
    /// </summary>
    public ElementOverviewState GetElementOverviewState() => GetEopWidgetController()?.State ?? ElementOverviewState.Open;
    public bool IsEopOpen() => GetEopWidgetController() is { State: ElementOverviewState.Open };
    public bool IsEopHidden() => GetEopWidgetController() is { State: ElementOverviewState.Hidden };
    public bool IsEopTransition() => GetEopWidgetController() is { } panel && panel.InStateTransition();
    public StepNavigationPresentation? GetStepNavigationPresentation() =>
        GetPresentationActiveInstance(typeof(StepNavigationControl)) as StepNavigationPresentation;
    /// <summary>
    /// Judges by whether a presentation exists, whereas IsStepNavigationControlActive asks for the
    /// status of the control.
    /// </summary>
    public bool IsStepNavigationShowing() => GetStepNavigationPresentation() is not null;
    public BagVisualizerPresentation? GetBagVisualizerPresentation() =>
        GetPresentationActiveInstance(typeof(BagVisualizerControl)) as BagVisualizerPresentation;
    public bool IsShowingBag() => GetBagVisualizerPresentation() is not null;
    public bool HasActiveConfetti() => IsControlActive(typeof(ParticleEffectsControl));

    public void ExitTimelineView() => Send(new ExitTimelineDebugRequest());
    public void ExitZorvManager() => Send(new ExitZorvManagerDebugRequest());

    // Debug switches.

    public void ToggleBags(bool enable) => Send(new DebugRequestToggleBags { Enable = enable });
    public void ToggleEopBagAnimation(bool enable) => Send(new DebugRequestToggleEopBagAnimation { Enable = enable });
    public void ToggleSkipConfetti(bool skip) => Send(new DebugRequestToggleSkipConfetti { SkipConfetti = skip });
    public void ToggleSkipTransitions(bool skip) => Send(new DebugRequestToggleSkipTransitions { SkipTransitions = skip });
    public void SetDisableOdr(bool disable) => Send(new DebugRequestSetDisableOdr { DisableOdr = disable });
    /// <summary>
    /// Uses Send and not Ask, because Ask would turn a missing answer into false. Here only an
    /// explicit false gives false; without a handler the result is true.
    /// </summary>
    public bool IsOdrActive() => Send(new DebugRequestIsOdrActive()) is not DebugRequestResponse<bool> { Result: false };

    public void ToggleDebugButton(bool enable)
    {
        // Inactive objects are included in the search, since a button that was switched off could
        // otherwise not be found to switch it on again.
        if (Scenes.FindObject("TogglePanelButton", Inactive.Include) is { } button) button.Active = enable;
    }

    public void ToggleOutline(bool show)
    {
        if (Eye is { } camera) camera.EnableOutline = show;
    }

    /// <summary>Sets a fixed intensity for the outline, which then no longer blinks.</summary>
    /// <param name="value">From 0 for the outline at rest to 1.</param>
    public void SetForcedOutlineIntensity(float value) => Eye?.ForcedOutlineIntensity = value;

    public void SetBackgroundForcedColor(string cameraOverlayColorString)
    {
        if (Eye is not { } camera) return;
        // The camera has to stop clearing with its texture for the plain colour to be used. Text
        // that cannot be read as a hexadecimal colour gives white.
        camera.ClearWithTexture = false;
        camera.LocalCamera.Background = Color.TryHex(cameraOverlayColorString, out var color) ? color : Color.White;
    }

    /// <summary>Sets the state of the parts panel for the next visit.</summary>
    public void SetElementOverviewPreferredState(ElementOverviewState brickPreviewStatus)
    {
        // Works on the stored settings through a controller of its own, so no handler is needed
        // and the open panel is not told. Load comes before the change, so that Save writes the
        // other stored values back and not the defaults of a new object.
        var settings = new PlatformAppSettingsController(PersistenceFactory.CreatePrefsPersistence(), static () => new());
        settings.Load();
        settings.SetElementOverviewPreferredState(brickPreviewStatus);
        settings.Save();
    }

    /// <summary>
    /// Searches the scenes at each access and is null without such a camera. Callers that need it
    /// more than once keep it in a local variable.
    /// </summary>
    private static PlatformMainCamera? Eye => Scenes.FindAny<PlatformMainCamera>();

    /// <summary>Finds a type of this program by its full name.</summary>
    private static Type? FindType<T>(string name) =>
        HouseTypes.All.FirstOrDefault(type => type.FullName == name && type.IsAssignableTo(typeof(T)));

    /// <summary>
    /// Null has two causes that callers cannot tell apart: no handler is set, or the handler
    /// returned nothing.
    /// </summary>
    private DebugRequestResponse? Send(DebugRequest request) => debugRequesterHandler?.HandleDebugRequest(request);
    /// <summary>
    /// The type argument must fit the type the handler answers with. For example, Ask&lt;BiStep&gt;
    /// yields null if the answer is a DebugRequestResponse&lt;string&gt;, and Ask&lt;bool&gt;
    /// yields false if there is no answer, without any error.
    /// </summary>
    private T? Ask<T>(DebugRequest request) => Send(request) is DebugRequestResponse<T> answer ? answer.Result : default;
}
