using App.Toys;
using Engine.Injection;

namespace App.Figures.Pictures;

/// <summary>What a figure's own display can show.</summary>
public enum BellyScreenState
{
    Default = 0,
    BluetoothAdvertising = 1,
    ConnectToDevice = 2,
    Downloading = 3,
    UpdateComplete = 4,
    Feature_FinishCourse = 5,
    Feature_Nap = 6,
    Feature_Star = 7,
    Feature_PrizeBlock = 8,
}

/// <param name="BellySprites">The names of its pictures, in their order.</param>
public sealed record FigureBellyAnimation(FigureType FigureType, IReadOnlyList<string> BellySprites);

/// <param name="Interval">Seconds from one picture to the next.</param>
public sealed record BellyScreenAnimation(BellyScreenState BellyScreenState, float Interval, IReadOnlyList<FigureBellyAnimation> Figures)
{
    public FigureBellyAnimation? GetFigureAnimation(FigureType figureType) =>
        Figures.FirstOrDefault(figure => figure.FigureType == figureType);
}

/// <summary>The display states that are animated.</summary>
public sealed class BellyScreenAnimationCollection(params IReadOnlyList<BellyScreenAnimation> animations)
{
    public BellyScreenAnimation? GetStateAnimation(BellyScreenState state) =>
        animations.FirstOrDefault(animation => animation.BellyScreenState == state);
}

internal sealed class BellyScreenAnimationCollectionInstaller : Installer
{
    /// <summary>Pictures of waves that spread from the display.</summary>
    private static readonly string[] waves = [
        .. Enumerable.Range(0, 4).Select(static wave => $"{BellyScreenState.BluetoothAdvertising}_{wave}")];

    public override void InstallBindings() => Bind<BellyScreenAnimationCollection>().From(new BellyScreenAnimationCollection(
        new BellyScreenAnimation(BellyScreenState.BluetoothAdvertising, 0.4f,
            [.. FigureConstants.FigureConstantsCollection.Select(static constants =>
                new FigureBellyAnimation((FigureType)constants.SystemDeviceNumber, waves))])));
}
