using System.Runtime.CompilerServices;
using Engine.Maths;
using Engine.ThreeD;
using ModelToolkit.Rendering;
using ModelToolkit.Settings;

namespace RenderingCore.FrameData;

/// <summary>Measures the size of the model and the area of marked bricks. It measures again only after something has moved.</summary>
internal sealed class ModelSurvey
{
    /// <summary>The layers whose bricks cast shadows.</summary>
    public static readonly int Casters = Layers.Mask(RenderConstants.OPAQUE_LAYER, RenderConstants.TRANSPARENT_LAYER,
        RenderConstants.OPAQUE_SELECTION_LAYER, RenderConstants.TRANSPARENT_SELECTION_LAYER);

    private static readonly int unseen = Layers.Mask(RenderConstants.INVISIBLE_LAYER);

    /// <summary>A number that changes whenever the model does.</summary>
    public long State { get; private set; }

    /// <summary>The box around all shadow casters.</summary>
    public Bounds Bounds { get; private set; }

    /// <summary>The box around all bricks with marks for the outline.</summary>
    public Bounds? Marked { get; private set; }

    public void Update()
    {
        var now = 17L;
        Marked = null;
        foreach (var view in MeshView.All)
        {
            var layer = 1 << view.Object.Layer;
            if ((unseen & layer) != 0) continue;
            if (view.Material is { } material && material.Float(Constants.SHADER_MARK) != 0)
                Marked = Marked?.With(view.WorldBounds) ?? view.WorldBounds;
            if ((Casters & layer) != 0)
                now = now * 31
                    + (RuntimeHelpers.GetHashCode(view) ^ (long)view.Place.Version << 32 ^ RuntimeHelpers.GetHashCode(view.Material));
        }
        if (now == State) return;
        State = now;
        Bounds? all = null;
        foreach (var view in MeshView.All)
            if ((Casters & 1 << view.Object.Layer) != 0 && view.CastsShadows && view.ShownMesh is not null)
                all = all?.With(view.WorldBounds) ?? view.WorldBounds;
        Bounds = all ?? default;
    }
}
