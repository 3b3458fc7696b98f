using App.Toys;
using App.Utility;
using Engine.Controls;
using Engine.Objects;
using FigureSimulator.Figures;
using FigureSimulator.Toys;

namespace Desktop.Bench;

/// <summary>One toy on the bench: its switch, its distance, its battery, and below what else can be done with toys of its kind.</summary>
internal class ToyCard : Component
{
    private const string Battery =
        "M12 13 H31 A6 6 0 0 1 37 19 V29 A6 6 0 0 1 31 35 H12 A6 6 0 0 1 6 29 V19 A6 6 0 0 1 12 13 Z M42 21 V27 M14 21 V27 M21.5 21 V27";

    private Toy toy = null!;
    private Label name = null!, state = null!, percent = null!;
    private LineIcon charge = null!;
    private Toggle power = null!;
    private Slider distance = null!, battery = null!;
    private bool isOld = true;

    /// <summary>The card of a toy of which nothing more is known.</summary>
    public static void Put(SceneObject parent, Toy toy) => Put<ToyCard>(parent, toy, height: 104, static _ => { });

    protected static void Put<T>(SceneObject parent, Toy toy, float height, Action<T> fill)
        where T : ToyCard, new() => Lifecycle.Build(() =>
    {
        var card = parent.PutCard(toy.Id, height).Object.Add<T>();
        card.toy = toy;
        fill(card);
        card.Build();
        return card;
    });

    protected virtual void Build()
    {
        name = Object.PutText(toy.Name, weight: 700, size: 18).At(66, 12, 112, 24);
        state = Object.PutText("").At(66, 35, 128, 20);
        power = Object.PutSmallToggle("Power").At(328, 20, 52, 28);
        power.Changed += on =>
        {
            if (on) toy.SwitchOn();
            else toy.SwitchOff();
        };

        Object.PutText("Near").At(12, 70, 36, 20);
        distance = Object.PutSmallSlider("Distance", 0, 1).At(50, 68, 82, 24);
        distance.Changed += part => toy.Metres = ToMetres(part);
        Object.PutText("Far").At(140, 70, 30, 20);

        charge = Object.PutIcon(Battery, width: 4.5f).At(180, 68, 24, 24);
        battery = Object.PutSmallSlider("Battery", 0, 100).At(212, 68, 120, 24);
        battery.Changed += value => toy.Battery = (int)value;
        percent = Object.PutText("", weight: 700, align: TextAlign.Right).At(336, 70, 44, 20);
    }

    protected override void Enabled() => toy.Changed += GrowOld;
    protected override void Disabled() => toy.Changed -= GrowOld;

    protected override void Late()
    {
        if (!isOld) return;
        isOld = false;
        Refresh();
    }

    protected virtual void Refresh()
    {
        name.Text = NameOf(toy);
        state.Text = State();
        power.SetSilently(toy.IsOn);
        distance.SetSilently(ToPart(toy.Metres));
        battery.SetSilently(toy.Battery);
        percent.Text = Words.Percent(toy.Battery);
        var tint = toy.IsOn ? ColorLibrary.AlmostBlack : ColorLibrary.Grey;
        (charge.Tint, percent.Tint, distance.Usable, battery.Usable) = (tint, tint, toy.IsOn, toy.IsOn);
    }

    protected virtual string State() => toy switch
    {
        { IsOn: false } => "Off".Local(),
        { IsConnected: true } => "Connected".Local(),
        { Metres: > Toy.Range } => "Too far away".Local(),
        _ => "Calling".Local(),
    };

    /// <summary>The toy's name, written as in the app if it is a figure's own.</summary>
    internal static string NameOf(Toy toy)
    {
        var name = toy is Figure ? WithoutSign(toy.Name) : toy.Name;
        return Words.OfApp("MOSK_UI/ZEKO " + name) is { Length: > 0 } known ? known : name;
    }

    /// <summary>A figure's name without the id and the sign that the app adds to it.</summary>
    internal static string WithoutSign(string name)
    {
        var known = DeviceInfoSerializer.DeserializedDeviceInfo(name);
        return known.DeviceID.Length > 0 || DeviceInfoSerializer.IsOldConventionDeviceName(name) ? known.DeviceName : name;
    }

    protected void GrowOld() => isOld = true;

    // Steps far away matter less than steps nearby.
    private static float ToMetres(float part) => Toy.Nearest * MathF.Pow((Toy.Range + 1) / Toy.Nearest, part);
    private static float ToPart(float metres) => MathF.Log(metres / Toy.Nearest) / MathF.Log((Toy.Range + 1) / Toy.Nearest);
}
