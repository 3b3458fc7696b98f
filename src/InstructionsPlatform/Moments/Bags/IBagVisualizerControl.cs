using Engine.Pictures;
using InstructionsPlatform.Agents;
using InstructionsPlatform.StepCameras;
using ModelToolkit.Model;
using RenderingCore.Cameras;

namespace InstructionsPlatform.Moments.Bags;

/// <summary>A bag that the builder tears open.</summary>
public interface IBagVisualizerControl : IControl
{
    /// <param name="looseElements">Parts that lie beside it in the box.</param>
    /// <param name="onCameraChangedRequest">Asks for a move of the step's camera in so many seconds.</param>
    void Show(int number, bool isTransparent, IEnumerable<BrickInfo> brickInfos, IReadOnlyList<LooseElementViewInfo> looseElements,
        Action<StepCameraData, float>? onCameraChangedRequest, Action? onComplete);
    void Hide();

    /// <summary>The same as a tap on it.</summary>
    void SignalContinueInput();
    bool IsShowingBag();
}

/// <param name="Amount">How many tiles show it.</param>
public sealed record LooseElementViewInfo(AnyTexture? Texture, string Text, int Amount);

public sealed record CreateBagVisualizerOptions(ZRPCamera? Camera);

public sealed class BagOpenedEventArgument : EventArgument
{
    /// <summary>The number on the bag.</summary>
    public int BagIndex { get; init; }
    public string TransitionName { get; init; } = "";
    public int NumberOfSwipes { get; init; }
    public int NumberOfTaps { get; init; }
}
