using System.Numerics;
using Engine.Pictures;
using InstructionsPlatform.Agents;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Themes;
using ModelToolkit.Drafts;
using ModelToolkit.Model;

namespace InstructionsPlatform.Callouts;

/// <summary>A card that compares a part with its look-alikes.</summary>
public interface IConflictingElementsControl : IControl, IShowHideControl
{
    /// <param name="conflicts">The look-alikes of the part.</param>
    /// <param name="onClosed">Called when the card has been closed in any way. Until then it uses the navigation bar.</param>
    void ShowConflictingElements(IReadOnlyList<BrickInfo> conflicts, ConflictingElementsEventArgument request, Action onClosed);
    void SetImageService(IImageService? imageService);
    IEopItemIconSubscriber SetupEopItemSubscriber(FranchiseData franchiseData);
    void Clear();
    void SetCustomization(FranchiseData franchiseData);
}

public sealed record CreateConflictingElementsOptions(FranchiseManager FranchiseManager);

/// <summary>The builder asks for the look-alikes of a part.</summary>
public sealed class ConflictingElementsEventArgument : EventArgument
{
    /// <summary>How many of these parts the step uses.</summary>
    public int Counter { get; init; }
    public SceneBrick? EopBrick { get; init; }

    /// <summary>
    /// The texture with the panel's picture of the part, and the area of the picture in it: x, y, width, height from 0 to 1.
    /// </summary>
    public AnyTexture? Texture { get; init; }
    public Vector4 SpriteRect { get; init; }

    /// <summary>The size and position of that picture on the screen, and its rectangle there in pixels.</summary>
    public Vector2 RenderTextureSize { get; init; }
    public Vector3 Position { get; init; }
    public Vector4 EopBrickScreenSpaceRect { get; init; }
    public Action? CloseCallback { get; init; }
}
