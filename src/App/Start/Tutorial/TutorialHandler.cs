using System.Numerics;
using App.Data;
using Engine.Devices;
using Engine.Injection;
using Foundation.Logging;

namespace App.Start.Tutorial;

/// <summary>Starts the tutorial steps that the user has not completed yet, and saves the completed ones.</summary>
public sealed class TutorialHandler(Services services, TutorialStepCollection steps, TutorialCanvas canvas,
    UserOnboardingManager userOnboardingManager) : IInitialize, IDisposable
{
    private readonly IMoskLogger logger = new MoskLogger<TutorialHandler>();
    private readonly List<TutorialBaseStep> running = [];

    public void Initialize()
    {
        NavigationEventBus.OnResetProgress.Subscribe(Reset);
        foreach (var step in steps.AvailableSteps)
        {
            services.Inject(step);
            step.OnStepResolved += ResolveStep;
        }
        ConfigureUnresolvedSteps();
    }

    public void Dispose()
    {
        NavigationEventBus.OnResetProgress.Unsubscribe(Reset);
        foreach (var step in steps.AvailableSteps)
        {
            step.OnStepResolved -= ResolveStep;
            step.ResetStep();
        }
    }

    private void ConfigureUnresolvedSteps()
    {
        var open = steps.AvailableSteps.Where(step =>
            !userOnboardingManager.IsTutorialStepResolved(step.ID) && !running.Contains(step)).ToArray();
        logger.Debug($"Configured unresolved Tutorial Steps. Unresolved Steps: {string.Join(", ", open.AsEnumerable())}.");
        foreach (var step in open)
        {
            running.Add(step); // must be added first, because the call may complete the step immediately
            step.Configure();
        }
    }

    private void ResolveStep(string id)
    {
        userOnboardingManager.ResolveTutorialStep(id);
        var step = running.Find(step => step.ID == id);
        if (step is not null) running.Remove(step);
        logger.Debug($"Resolved Tutorial Step. Step: {step}.");
    }

    private void Reset()
    {
        userOnboardingManager.ResetTutorialSteps();
        foreach (var step in steps.AvailableSteps) step.ResetStep();
        running.Clear();
        canvas.Reset();
        ConfigureUnresolvedSteps();
        logger.Debug("Reset Tutorial Steps.");
    }
}

internal sealed class TutorialInstaller : Installer
{
    public override void InstallBindings()
    {
        Bind<TutorialStepCollection>().From(new TutorialStepCollection(CatalogPrompt()));
        Bind<TutorialCanvas>().FromTemplate().AtOnce();
        Bind<TutorialHandler>();
    }

    /// <summary>
    /// Creates the step that points at the home field's yellow button at the lower right. Its bubble has the place between that button and
    /// the tabs, for above both stand the names of the sets.
    /// </summary>
    internal static CatalogPromptStep CatalogPrompt()
    {
        var (besideButton, size) = Device.IsTablet ? (new Vector2(-122, 70), new Vector2(288, 84)) : (new(-96, 54), new(140, 88));
        return new("0f5a5ac4-6d0c-4c52-9b5f-2c5c8f6f1a31")
        {
            EnterScreen = UiScreenType.FieldUi, ResolveScreen = UiScreenType.SetCatalogScreen, EnterDelay = 1,
            Bubble = new("MOSK_TUTORIAL/Catalogue Prompt", size)
            {
                Anchor = TutorialAnchor.BottomRight, AnchoredPosition = besideButton,
                Orientation = TutorialAnchor.Right, ArrowRotation = 90,
            },
        };
    }
}
