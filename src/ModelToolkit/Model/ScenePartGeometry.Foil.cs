/*
 * Sets up thin parts whose prints must look right with or without a solid shell behind them.
 * SetUpFoil looks up the two print surfaces and the two shells, lets ApplyFoilPartFix choose how
 * the prints are drawn from the shells' alpha, and then passes the prints to
 * HandleTransparentPart. The four views are kept in a FoilBrickHelper on the part, which enters
 * itself in the one FoilBrickManager when created and leaves it when destroyed.
 */
using Engine;
using Engine.Objects;
using Engine.ThreeD;
using ModelToolkit.Materials;
using ModelToolkit.Settings;

namespace ModelToolkit.Model;

// Thin parts that are printed on one or both sides, such as flags and sails.
public sealed partial class ScenePartGeometry
{
    /// <summary>
    /// A shell is drawn only above this alpha; one of exactly 0.9 is switched off.
    /// </summary>
    private const float Visible = 0.9f;

    public static string GetDoubleSidedFoilShaderName() =>
        MaterialFactory.IsZRP() ? Constants.SN_ZRP_FOIL_DOUBLE_SIDED : Constants.SN_FOIL_DOUBLE_SIDED;
    public static string GetSingleSidedFoilShaderName() =>
        MaterialFactory.IsZRP() ? Constants.SN_ZRP_FOIL_ONE_SIDED : Constants.SN_FOIL_ONE_SIDED;

    /// <summary>
    /// Colours and prints must be in place before this runs, as the shell's alpha and the active
    /// state of the print surfaces decide the result.
    /// </summary>
    private void SetUpFoil()
    {
        GetFoilPartObjects(out var back, out var front, out var shell, out var backShell);
        ApplyFoilPartFix(back, front, shell, backShell);
        if (front is not null) HandleTransparentPart(front, isSticker: false);
        if (back is not null) HandleTransparentPart(back, isSticker: false);
    }

    private void GetFoilPartObjects(out MeshView? decorationBack, out MeshView? decorationFront, out MeshView? shell,
        out MeshView? backShell)
    {
        decorationBack = null;
        decorationFront = null;
        shell = null;
        backShell = null;
        // With other counts all four views stay null, and the part gets a helper without views.
        if (PartRef.Surfaces.Count is not (1 or 2) || PartRef.Decorations.Count is not (1 or 2)) return;
        shell = ViewOf(Shell);
        if (shell is null) return;
        // Only a single coloured surface can be taken for the back shell; with several there is
        // none.
        if (Object.Child(ColourSurfaces) is { ChildCount: 1 } others) backShell = others.Children[0].Get<MeshView>();
        if (Object.Child(PrintSurfaces) is not { ChildCount: 2 } prints) return;
        var (first, second) = (prints.Children[0], prints.Children[1]);
        // The children may come in either order. If the first lacks "_Back_" in its name, the
        // second is taken as the back, whatever its own name.
        if (!first.Name.Contains("_Back_", StringComparison.Ordinal)) (first, second) = (second, first);
        (decorationBack, decorationFront) = (first.Get<MeshView>(), second.Get<MeshView>());
    }

    private void ApplyFoilPartFix(MeshView? decoBack, MeshView? decoFront, MeshView? shell, MeshView? backShell)
    {
        // A side without a material compares as false and is switched off too.
        foreach (var side in (ReadOnlySpan<MeshView?>)[shell, backShell])
            if (side is not null) side.On = side.Material?.GetMainColor().A > Visible;
        // SetDecorations leaves surfaces without a print inactive, so null here stands for a blank
        // or missing side.
        var front = decoFront is { Object.Active: true } ? decoFront.OwnMaterial() : null;
        var back = decoBack is { Object.Active: true } ? decoBack.OwnMaterial() : null;
        // With a solid shell each print takes up the material behind it. The back uses the back
        // shell if that is drawn, otherwise the main one.
        if (shell is { On: true })
        {
            front?.ApplyFoilBrickFix(shell.Material, null);
            back?.ApplyFoilBrickFix(backShell is { On: true } ? backShell.Material : shell.Material, null);
        }
        else
        {
            // Light falls through: a picture on one side is seen from the other, unless that has its own.
            var shader = Shader.Find(front is not null && back is not null
                ? GetDoubleSidedFoilShaderName()
                : GetSingleSidedFoilShaderName());
            front?.ApplyFoilBrickFix(null, shader);
            back?.ApplyFoilBrickFix(null, shader);
        }
        // A second call keeps the helper that is there, with the views it already holds.
        if (Get<FoilBrickHelper>() is null)
            Object.Add<FoilBrickHelper>(helper =>
            {
                helper.shell = shell;
                helper.backShell = backShell;
                helper.front = decoFront;
                helper.back = decoBack;
            });
    }
}

/// <summary>The sides of a foil part.</summary>
public sealed class FoilBrickHelper : Component
{
    public MeshView? shell { get; internal set; }
    public MeshView? backShell { get; internal set; }
    public MeshView? front { get; internal set; }
    public MeshView? back { get; internal set; }

    protected override void Created() => FoilBrickManager.Instance.Register(this);
    protected override void Destroyed() => FoilBrickManager.Unregister(this);
}

/// <summary>Knows all foil parts in the scene.</summary>
public sealed class FoilBrickManager : Component
{
    private static FoilBrickManager? _instance;
    private readonly List<FoilBrickHelper> foilBrickList = [];

    /// <summary>
    /// Drops the old manager when static state is cleared, so that the next use of Instance makes a
    /// new one.
    /// </summary>
    static FoilBrickManager() => StaticState.Cleared += static () => _instance = null;

    public static FoilBrickManager Instance =>
        _instance.Exists() ? _instance : _instance = new SceneObject(nameof(FoilBrickManager)).Add<FoilBrickManager>();

    public void Register(FoilBrickHelper helper) => foilBrickList.Add(helper);

    public static void Unregister(FoilBrickHelper helper)
    {
        // Does not go through Instance, which would put a new manager into the scene when a helper
        // is destroyed after the old one.
        if (_instance.Exists()) _instance.foilBrickList.Remove(helper);
    }
}
