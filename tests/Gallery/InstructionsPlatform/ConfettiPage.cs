/*
 * Shows confetti in two ways: through the platform's particle control, and as solid brick meshes
 * that a separate camera draws into a picture on the page. Build first prepares the factory, since
 * the page is its own mediator and Notify hands each request for a control to that factory. The
 * states then either pass new options to the control or play the solid particles.
 */
using Engine.Controls;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.ThreeD;
using Gallery.Engine;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Moments;
using InstructionsPlatform.Services;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Themes;

namespace Gallery.InstructionsPlatform;

public sealed class ConfettiPage : GalleryPage, IMediator
{
    private AgentFactory factory = null!;
    private IParticleEffectsControl confetti = null!;
    private Particles solid = null!;

    public override string Title => "Confetti over the instructions";
    public override double BestAfter => 0.8;

    public override IEnumerable<PageState> States =>
    [
        new("Something built", () => Show(new BrickConfettiOptions(BrickConfettiSize.SMALL))),
        new("All built", () => Show(new BrickConfettiOptions(BrickConfettiSize.BIG))),
        new("Paper", () => Show(new RegularConfettiOptions())),
        new("Rain", () => Show(new RainConfettiOptions())),
        new("Rain without end", () => Show(new RainConfettiOptions { Loop = true })),
        new("Away", () => confetti.Hide()),
        new("Solid bricks", () => solid.Play()),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(static ground => ground.Tint = Color.Hex("DAECFB"));
        var services = new DependencyContainer();
        services.Bind<IAudioManager>(new AudioManager());
        // Has to be set before the control below is created, because Notify uses it to answer
        // creation requests.
        factory = new(new(new(), new(), new PlovoLocalizationService()), services);
        confetti = new ControlFactory(this, this).Create<IParticleEffectsControl>(new(), root.Rect);
        Show(new BrickConfettiOptions(BrickConfettiSize.BIG));

        // Solid pieces, which their own camera draws into a picture of the user interface.
        var card = root.Put<TexturePicture>("Solid", static picture => picture.CatchesTouches = false);
        card.Rect.Pin(new(0.5f, 0), new(0, 24), new(300));
        BricksPage.Sun();
        // The clear background keeps everything around the bricks transparent in the card. Camera
        // and particles are scene objects of their own, not children of the page's root.
        var eye = new SceneObject("Particle camera").Add<Camera>(static eye => eye.Background = Color.Clear);
        eye.Place.Position = new(0, 0, -12);
        solid = new SceneObject("Solid bricks").Add<Particles>(static one =>
        {
            one.Mesh = BricksPage.Brick(2, 2);
            one.Burst = 30;
            one.Duration = 0.1f;
            one.Size = new(0.3f, 0.6f);
            one.Speed = new(4, 10);
            one.Direction = new(40, 140);
            one.Depth = 0.3f;
            one.Gravity = new(0, -9, 0);
            one.Lifetime = new(1.5f, 2.5f);
            one.Colors = GradientExtensions.GenerateGradientFromColorArray(Color.Hex("EA3021"), Color.Hex("FFD237"), Color.Hex("009344"));
        });
        // Ties the three together: the renderer sits on the particles' object, draws with the
        // camera and fills the card, so all of them must exist by now.
        solid.Object.Add<UIParticleRenderer>(one => (one.TargetImage, one.RenderCamera) = (card, eye));
    }

    public void Notify(EventArgument argument)
    {
        if (argument is CreateControlEventArgument request) factory.Create(request);
    }

    /// <summary>
    /// Copies the given options with only the gradient replaced, so settings such as Loop survive.
    /// Brick confetti takes the theme's primary and secondary colours and white; other kinds take a
    /// paper gradient of the primary and progress bar colours. Options are set before the control
    /// is shown, so that it starts with them.
    /// </summary>
    private void Show(ConfettiOptions options)
    {
        var theme = FranchiseData.Default();
        confetti.SetConfettiOptions(options with
        {
            ConfettiGradient = options is BrickConfettiOptions
                ? GradientExtensions.GenerateGradientFromColorArray(theme.PrimaryColor, theme.SecondaryColor, Color.White)
                : GradientExtensions.ForPaper(theme.PrimaryColor, theme.ProgressBarColor),
        });
        confetti.Show();
    }
}
