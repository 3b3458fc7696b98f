using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Machine;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.TimelineView;

/// <summary>The root object of the view. The visible elements belong to its child agents.</summary>
public sealed class TimelineViewPresentation : Presentation
{
    private const double DissolveSeconds = 0.25;

    private Tween? dissolving;

    public event Action? BackKeyPressed;

    /// <summary>The screen as it was before the last change, in front of everything while it fades out.</summary>
    [field: Designed] internal TexturePicture Before { get; set; } = null!;

    /// <summary>
    /// Lets what the screen shows at the moment fade out over everything that takes its place in this frame. That accepts touches at once.
    /// </summary>
    public void Dissolve()
    {
        if (Window.LastFrame() is not { } frame) return;
        dissolving?.Kill();
        Before.Texture = frame;
        Before.Tint = Color.White;
        Before.Object.Active = true;
        var moving = BeginHighRefreshRate(HighRefreshRateType.TwoDimensional);
        dissolving = Tween.Over(DissolveSeconds, part => Before.Tint = Color.White.WithOpacity(1 - part)).On(this).WhenEnded(() =>
        {
            moving.Dispose();
            Before.Object.Active = false;
            frame.Dispose();
        });
    }

    /// <summary>Runs after everything that may cover the view, because those elements handle the keys first.</summary>
    protected override void Late()
    {
        if (Keys.TakeStroke(Key.Escape)) BackKeyPressed?.Invoke();
    }

    protected override void InternalOnDestroy() => dissolving?.Kill();
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class TimelineViewTemplate
{
    public static TimelineViewPresentation Make()
    {
        var root = SceneObject.NewUi("TimelineView");
        root.Rect.Fill();
        root.Add<Canvas>();
        var before = root.Put<TexturePicture>("Before", static before => before.CatchesTouches = false);
        before.Rect.Fill();
        before.Object.Add<Canvas>(static canvas => canvas.Order = int.MaxValue);
        before.Object.Active = false;
        return root.Add<TimelineViewPresentation>(one => one.Before = before);
    }
}
