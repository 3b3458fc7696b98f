using Engine.Pictures;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Steps;
using ModelToolkit.Drafts;
using RenderingCore.Cameras;

namespace InstructionsPlatform.Moments.Bags;

/// <summary>Shows a bag for the builder to tear open.</summary>
public interface IBagVisualizerControl : IControl
{
    /// <param name="looseElements">Parts that lie beside the bag in the box.</param>
    /// <param name="onCameraChangedRequest">Called to move the step's camera; the number is the duration in seconds.</param>
    void Show(int number, bool isTransparent, IEnumerable<BrickInfo> brickInfos, IReadOnlyList<LooseElementViewInfo> looseElements,
        Action<StepCameraData, float>? onCameraChangedRequest, Action? onComplete);
    void Hide();

    /// <summary>Has the same effect as a tap on the bag.</summary>
    void SignalContinueInput();
    bool IsShowingBag();
}

/// <param name="Amount">The number of tiles that show the part.</param>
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
