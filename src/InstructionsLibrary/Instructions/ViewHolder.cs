using System.Diagnostics.CodeAnalysis;
using InstructionsLibrary.Bricks;

namespace InstructionsLibrary.Instructions;

/// <summary>A named view beside the main view of a step, or at the opening of a sub-build.</summary>
public abstract class ViewHolder<TParent>
{
    public string? Name { get; set; }
    public TParent Parent { get; set; } = default!;
    [AllowNull] public List<Behavior> Behaviors { get => field ??= []; set; }
    public View View { get; set; } = null!;
}

public sealed class ExtraView : ViewHolder<Step>;

public sealed class RealSizeView : ViewHolder<Step>;

public sealed class EndOnHighView : ViewHolder<Step>;

public sealed class StartImageView : ViewHolder<SubBuild>;
