using System.Numerics;
using Engine.Pictures;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Snapshots;
using ModelToolkit.Model;

namespace InstructionsPlatform.Callouts;

/// <summary>A card that tells a part from those that look like it.</summary>
public interface IConflictingElementsControl : IControl, IShowHideControl
{
    /// <param name="conflicts">The parts that it can be taken for.</param>
    /// <param name="onClosed">The card has gone, in whatever way; until then it has the bar.</param>
    void ShowConflictingElements(IReadOnlyList<BrickInfo> conflicts, ConflictingElementsEventArgument request, Action onClosed);
    void SetImageService(IImageService? imageService);
    IEopItemIconSubscriber SetupEopItemSubscriber(FranchiseData franchiseData);
    void Clear();
    void SetCustomization(FranchiseData franchiseData);
}

public sealed record CreateConflictingElementsOptions(FranchiseManager FranchiseManager);

/// <summary>The builder asks which parts look like this one.</summary>
public sealed class ConflictingElementsEventArgument : EventArgument
{
    /// <summary>How many the step uses.</summary>
    public int Counter { get; init; }
    public SceneBrick? EopBrick { get; init; }

    /// <summary>The picture that the panel shows of it, and which piece of that: x, y, width, height from 0 to 1.</summary>
    public AnyTexture? Texture { get; init; }
    public Vector4 SpriteRect { get; init; }

    /// <summary>Size and place of that picture on the screen, and its rectangle there in pixels.</summary>
    public Vector2 RenderTextureSize { get; init; }
    public Vector3 Position { get; init; }
    public Vector4 EopBrickScreenSpaceRect { get; init; }
    public Action? CloseCallback { get; init; }
}
