using System.Collections;
using System.Text.RegularExpressions;
using App.UI.Buttons;
using App.UI.Texts;
using App.Utility;
using Engine;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;

namespace App.Field.Catalogue;

/// <summary>The text field for finding a set. It is wider while it has the focus.</summary>
public sealed partial class SkuSearchField : Component
{
    private const double SearchFieldResizeDuration = 0.25;
    private string previousInput = "";
    private Tween? scaleTween;

    public event Action<string>? OnInputChanged;

    /// <summary>Raised when the field gets the focus while it is empty.</summary>
    public event Action? OnEmptySelection;
    public event Action? OnEmptyDeselection;

    [field: Designed] public TextInput SearchField { get; set; } = null!;
    [field: Designed] public Button DeleteCurrentSearchButton { get; set; } = null!;
    [field: Designed] public SkuSearchQrScanButtonView QrScanButton { get; set; } = null!;

    internal static float SearchFieldWidthSelected => Device.IsTablet ? 539 : 400;
    internal static float SearchFieldWidthDeselected => Device.IsTablet ? 362 : 280;

    public void ClearSearchField()
    {
        SearchField.SetSilently("");
        OnValueChanged("");
    }

    protected override void Created()
    {
        ToggleDeleteButton("");
        SearchField.Limit = FuzzySkuSearcher.LongestSearch;
        SearchField.Changed += OnValueChanged;
        SearchField.Selected += OnSelect;
        SearchField.Deselected += _ => Routine.Start(DelayedDeselection());
        DeleteCurrentSearchButton.Clicked += DeleteInput;
    }

    /// <summary>Leading and repeated spaces have no meaning for the search, and are removed.</summary>
    private void OnValueChanged(string text)
    {
        var cleaned = ConsecutiveWhitespaces().Replace(text, " ").TrimStart();
        if (cleaned != text) SearchField.SetSilently(text = cleaned);
        ToggleDeleteButton(text);
        if (text == previousInput) return;
        previousInput = text;
        OnInputChanged?.Invoke(text);
    }

    private void DeleteInput()
    {
        ClearSearchField();
        SearchField.Select();
    }

    private void OnSelect()
    {
        ToggleDeleteButton(SearchField.Text);
        Resize(SearchFieldWidthSelected);
        if (previousInput is "") OnEmptySelection?.Invoke();
    }

    /// <summary>Waits until no pointer is down, so that the pressed element does not move away under the finger.</summary>
    private IEnumerator DelayedDeselection()
    {
        yield return Wait.EndOfFrame;
        yield return Wait.While(static () => Pointers.All.Any(static pointer => pointer.IsDown));
        if (!this.Exists() || SearchField.IsSelected) yield break;
        Resize(SearchFieldWidthDeselected);
        ToggleDeleteButton("");
        if (previousInput is "") OnEmptyDeselection?.Invoke();
    }

    private void Resize(float width)
    {
        scaleTween?.Kill();
        scaleTween = Rect.GrowTo(Rect.ExtraSize with { X = width }, SearchFieldResizeDuration);
    }

    /// <summary>Both buttons have the same place, so only one is visible.</summary>
    private void ToggleDeleteButton(string text) =>
        QrScanButton.Object.Active = !(DeleteCurrentSearchButton.Object.Active = text.Length > 0);

    [GeneratedRegex(@"\s+")]
    private static partial Regex ConsecutiveWhitespaces();
}

[Template]
internal static class SkuSearchFieldTemplate
{
    public static int Height => Device.IsTablet ? 72 : 48;

    internal static SkuSearchField Make()
    {
        var root = SceneObject.NewUi("SkuSearchField");
        root.Rect.ExtraSize = new(SkuSearchField.SearchFieldWidthDeselected, Height);
        var face = root.Add<Shape>(shape =>
        {
            shape.Corners = Device.IsTablet ? 24 : 18;
            shape.Shadow = 4;
            shape.RingColor = Look.Now.Focus;
        });
        var input = root.PutTextInput("Input", "MOSK_BI/Search Sets".Localize());
        input.Rect.Fill();
        (input.Face, input.Get<Shape>()!.Tint) = (face, Color.Clear);
        input.Label!.Object.Parent!.Rect.Fill(Height * 0.88f, 4, Height, 4);
        input.Hint!.Add<Localize>(hint => hint.Term = "MOSK_BI/Search Sets");
        var glass = root.Put<LineIcon>("Glass", icon =>
        {
            icon.Path = "M21 8 A13 13 0 1 1 20.9 8 Z M31 31 L41 41";
            icon.Tint = ColorLibrary.DarkBlue;
            icon.CatchesTouches = false;
        });
        glass.Rect.Pin(new(0, 0.5f), new(Height * 0.28f, 0), new(Height * 0.45f));

        // A tap on the clear button leaves the focus in the field, a tap on the scan button does not.
        var clear = input.Object.PutRoundButton("Clear", LineIcon.Cross, new(ColorLibrary.PaleBlue, Color.Clear, ColorLibrary.DarkBlue));
        clear.Rect.Pin(new(1, 0.5f), new(Device.IsTablet ? -12 : -6, 0), new(Height - (Device.IsTablet ? 24 : 12)));
        clear.Content!.FindBelow<LineIcon>()!.Object.Add<SizeHints>(hints => hints.Width = hints.Height = Height / 3);
        clear.Object.Add<ButtonAudio>();
        clear.WidenTouch(clear.Rect.ExtraSize);
        var scan = Templates.Copy<SkuSearchQrScanButtonView>(root);
        scan.Object.Name = "QrScan";
        scan.Rect.Pin(new(1, 0.5f), new(Device.IsTablet ? -6 : -4, 3), scan.Rect.ExtraSize);
        scan.Get<Button>()!.WidenTouch(scan.Rect.ExtraSize);
        return root.Add<SkuSearchField>(field =>
        {
            field.SearchField = input;
            field.DeleteCurrentSearchButton = clear;
            field.QrScanButton = scan;
        });
    }
}
