using App.Utility;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using FigureSimulator.Hubs;

namespace Desktop.Bench;

internal sealed class HubCard : ToyCard
{
    private Hub hub = null!;
    private Button button = null!, repair = null!;
    private Shape light = null!;

    private bool WaitsForRepair => hub is { IsOn: true, IsInFlashLoader: true, IsConnected: false };

    public static void Put(SceneObject parent, Hub hub) => Put<HubCard>(parent, hub, height: 104, card => card.hub = hub);

    protected override void Build()
    {
        base.Build();
        Piece(12, 12, 44, 44, radius: 12, ColorLibrary.Silver);
        Piece(17, 25, 34, 24, radius: 7, Color.Hex("A9B4BB"));
        Piece(17, 20, 34, 24, radius: 7, ColorLibrary.White);
        Piece(22, 29, 3, 6, radius: 1.5f, ColorLibrary.Grey);
        Piece(43, 29, 3, 6, radius: 1.5f, ColorLibrary.Grey);
        light = Piece(28, 26, 12, 12, Corners.Pill, ColorLibrary.TovanBlue);
        button = Object.PutSmallButton("Press button").At(202, 16, 114, 36);
        button.Clicked += hub.PressButton;
        repair = Object.PutSmallButton("Repair").At(202, 16, 114, 36);
        repair.Clicked += () => Object.FindAbove<BenchPanel>()!.Repair(hub);

        Shape Piece(float x, float y, float width, float height, Corners radius, Color tint) =>
            Object.Put<Shape>("Piece", shape => (shape.Corners, shape.Tint) = (radius, tint)).At(x, y, width, height);
    }

    protected override void Enabled()
    {
        base.Enabled();
        foreach (var port in (Port[])[hub.MotorA, hub.MotorB, hub.Light]) port.Changed += GrowOld;
    }

    protected override void Disabled()
    {
        base.Disabled();
        foreach (var port in (Port[])[hub.MotorA, hub.MotorB, hub.Light]) port.Changed -= GrowOld;
    }

    protected override void Refresh()
    {
        base.Refresh();
        button.Usable = hub is { IsOn: true, IsInFlashLoader: false };
        (button.Object.Active, repair.Object.Active) = (!WaitsForRepair, WaitsForRepair);
        light.Tint = !hub.IsOn ? ColorLibrary.LightGrey : hub.Light.Color == Color.Black ? ColorLibrary.TovanBlue : hub.Light.Color;
    }

    protected override string State() => hub switch
    {
        _ when WaitsForRepair => "Waits for repair".Local(),
        { MotorA.Speed: 0, MotorB.Speed: 0 } => base.State(),
        _ => $"{"Motors".Local()} {hub.MotorA.Speed}, {hub.MotorB.Speed}",
    };
}
