/*
 * Drives the loading screen: it listens to the progress of one or more sources, passes their
 * average to the presentation, and reports the back button to its parent. Both ways to show the
 * screen go through Prepare, which subscribes to the sources and sets up the back button, and then
 * through Show. Each way to hide it first stops listening, so that late reports no longer move the
 * bar. The presentation does the drawing and the animations.
 */
using System.Numerics;
using DesignSystem.Buttons;
using Engine.Maths;
using Engine.Pictures;
using Foundation.Events;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.Services;
using InstructionsPlatform.Themes;

namespace InstructionsPlatform.Chrome.LoadingScreen;

public sealed class LoadingScreenControl : Control<LoadingScreenPresentation, Abstraction>, ILoadingScreenControl
{
    private const string BackSound = "LoadingScreen.backButtonClickAudioClip", BackButtonId = "BackButtonNaturalScale";

    private readonly IAudioManager audioManager;
    private readonly ITopPanelControl topPanel;
    /// <summary>
    /// Each listener is kept with its source, because unsubscribing needs the same delegate that
    /// was subscribed.
    /// </summary>
    private readonly List<(SubscribableProgress<float> Source, Action<float> Listener)> listening = [];
    /// <summary>
    /// Read only in Prepare, so a theme set while the screen is showing reaches the back button the
    /// next time it is shown.
    /// </summary>
    private FranchiseData? franchiseData;
    /// <summary>
    /// The last value of each source, in the order of the sources.
    /// </summary>
    private float[] progresses = [];

    public LoadingScreenControl(LoadingScreenPresentation presentation, Abstraction abstraction, IMediator parent,
        IAudioManager audioManager) : base(presentation, abstraction, parent)
    {
        this.audioManager = audioManager;
        // The escape key and the button on the top panel share one handler, so both play the sound
        // and notify the parent.
        presentation.BackKeyPressed += GoBack;
        topPanel = CreateChild<ITopPanelControl>(new SortOrderArgument());
    }

    public void ShowLoading(params IReadOnlyList<SubscribableProgress<float>> sources)
    {
        Prepare(sources);
        Show();
    }

    public void Hide()
    {
        StopListening();
        Presentation.Hide();
    }

    public Task ShowAnimatedLoadingScreen(SubscribableProgress<float> source, Sprite pathPicture, Vector2 imageSize, Vector2 startPosition,
        CancellationToken cancellationToken)
    {
        Prepare([source]);
        Presentation.SetProductImage(pathPicture);
        // Must come before FlyIn, because showing the presentation stops a running flight and puts
        // the picture in its place, from which FlyIn measures.
        Show();
        return Presentation.FlyIn(imageSize, startPosition, cancellationToken);
    }

    public Task CancelAnimatedLoad(Vector2 targetPosition)
    {
        StopListening();
        topPanel.SetButtons();
        return Presentation.FlyOut(targetPosition);
    }

    public Task HideAnimated()
    {
        StopListening();
        topPanel.SetButtons();
        return Presentation.HideAfterFinished();
    }

    public void SetLoadingBarColors(Color full, Color empty) => Presentation.SetLoadingBarColors(full, empty);
    public void SetBackgroundColor(Color color) => Presentation.SetBackgroundColor(color);
    public void SetBackgroundImage(Sprite? picture) => Presentation.SetBackgroundImage(picture);
    public void SetProductImage(Sprite? picture) => Presentation.SetProductImage(picture);
    public void SetFranchiseData(FranchiseData theme) => franchiseData = theme;

    protected override void OnDispose() => StopListening();

    private void Prepare(IReadOnlyList<SubscribableProgress<float>> sources)
    {
        StopListening();
        // Starts with the present values, so that a source which has already finished counts
        // although it may not report again.
        progresses = [.. sources.Select(static source => source.Current)];
        for (var i = 0; i < sources.Count; i++)
        {
            // A copy for each round: the lambdas would otherwise share i, which equals the number
            // of sources after the loop and lies outside the array.
            var index = i;
            Action<float> listener = value => Report(index, value);
            sources[i].OnReport += listener;
            listening.Add((sources[i], listener));
        }
        topPanel.SetButtons(new TopPanelButtonData
        {
            Id = BackButtonId,
            AlignLeft = true,
            Options = ButtonVariants.BackButton,
            Customization = franchiseData,
            OnClick = GoBack,
        });
        topPanel.ShowImmediate();
    }

    /// <summary>The loading may have begun before the screen is shown.</summary>
    private void Show()
    {
        Presentation.Show();
        // Presentation.Show has just reset the bar to 0, so the real value must follow it. Without
        // sources there is no average, and Average would throw.
        if (progresses.Length > 0) Presentation.SetProgress(progresses.Average());
    }

    private void Report(int source, float value)
    {
        // All sources weigh the same: with one at 1 and another at 0.5, the bar gets 0.75.
        progresses[source] = value;
        Presentation.SetProgress(progresses.Average());
    }

    private void GoBack()
    {
        audioManager.PlaySfx(BackSound);
        Notify(new LoadingScreenBackButtonClickedEventArgument());
    }

    private void StopListening()
    {
        foreach (var (source, listener) in listening) source.OnReport -= listener;
        listening.Clear();
    }
}
