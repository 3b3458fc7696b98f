using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome;
using InstructionsPlatform.Moments;
using InstructionsPlatform.Services;

namespace Gallery.InstructionsPlatform;

public sealed class ConfettiPage : GalleryPage, IMediator
{
    private AgentFactory factory = null!;
    private IParticleEffectsControl confetti = null!;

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
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(static ground => ground.Tint = Color.Hex("DAECFB"));
        var services = new DependencyContainer();
        services.Bind<IAudioManager>(new AudioManager());
        factory = new(new(new(), new(), new PlovoLocalizationService()), services);
        confetti = new ControlFactory(this, this).Create<IParticleEffectsControl>(new(), root.Rect);
        Show(new BrickConfettiOptions(BrickConfettiSize.BIG));
    }

    public void Notify(EventArgument argument)
    {
        if (argument is CreateControlEventArgument request) factory.Create(request);
    }

    private void Show(ConfettiOptions options)
    {
        var theme = FranchiseData.Default();
        confetti.SetConfettiOptions(options with
        {
            ConfettiGradient = options is BrickConfettiOptions ? GradientExtensions.GenerateGradientFromColorArray(theme.PrimaryColor, theme.SecondaryColor, Color.White) : GradientExtensions.ForPaper(theme.PrimaryColor, theme.ProgressBarColor),
        });
        confetti.Show();
    }
}
