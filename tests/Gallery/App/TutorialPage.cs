/*
 * Gets the app's TutorialCanvas and lets the states show bubbles, lock the screen and reset it.
 * CanvasInstaller binds the canvas from its template, Begin fetches it and shows the first prompt,
 * and the state actions use it from then on.
 */
using System.Numerics;
using App.Start.Tutorial;
using Engine.Injection;

namespace Gallery.App;

/// <summary>The prompts that new users see over the home field, and everything else that a tutorial step can show.</summary>
public sealed class TutorialPage : AppPage
{
    /// <summary>
    /// Both locks use this size, so that they differ only in the radius.
    /// </summary>
    private static readonly Vector2 hole = new(320, 200);

    private TutorialCanvas canvas = null!;

    public override string Title => "Tutorial: bubbles, light and locks";

    private protected override IEnumerable<Installer> Installers => [new CanvasInstaller()];

    /// <summary>
    /// Showing and hiding pass the same string, "page"; a new one has to go into all of these
    /// calls, ShowPrompt's included.
    /// </summary>
    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Catalogue prompt", ShowPrompt),
        new("Bubble on the left", () => canvas.DisplaySpeechBubble(new("MOSK_UI/Connect Prompt", new(260, 80))
        {
            Anchor = TutorialAnchor.Left,
            AnchoredPosition = new(60, 0),
            Orientation = TutorialAnchor.Left,
            ArrowPosition = new(0, 0),
            ArrowRotation = -90,
            IsBold = true,
        }, "page")),
        new("Bubble with a picture",
            () => canvas.DisplaySpeechBubble(new("MOSK_TUTORIAL/Catalogue Prompt", new(280, 240))
            {
                SpriteAddress = "pond-house",
                ArrowPosition = new(0, -120),
            }, "page")),
        new("Hide the bubble", () => canvas.HideSpeechBubble("page")),
        new("Lock", () => canvas.LockScreen(TutorialAnchor.Center, Vector2.Zero, hole)),
        new("Lock with light", () => canvas.LockScreen(TutorialAnchor.Center, Vector2.Zero, hole, radius: 140)),
        new("Reset", () => canvas.Reset()),
    ];

    protected override void Begin()
    {
        canvas = Get<TutorialCanvas>();
        ShowPrompt();
    }

    /// <summary>
    /// Takes the bubble from the tutorial's own installer, so the page follows when the prompt is
    /// changed there.
    /// </summary>
    private void ShowPrompt() => canvas.DisplaySpeechBubble(TutorialInstaller.CatalogPrompt().Bubble, "page");

    private sealed class CanvasInstaller : Installer
    {
        public override void InstallBindings() => Bind<TutorialCanvas>().FromTemplate().AtOnce();
    }
}
