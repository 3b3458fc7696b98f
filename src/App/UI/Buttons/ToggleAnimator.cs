using System.Numerics;
using App.Utility;
using App.Utility.Texts;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using ServiceSdk.Localization;

namespace App.UI.Buttons;

/// <summary>A yes/no switch, wide enough for the longer of the two words in the user's language.</summary>
public sealed class ToggleAnimator : Component
{
    private const float KnobMargin = 4, TextMargin = 16, TextBuffer = 8;

    private float knobPositionOn;

    [field: Designed] public Toggle Toggle { get; set; } = null!;

    /// <summary>The switch's track.</summary>
    [field: Designed] public Element Image { get; set; } = null!;
    [field: Designed] public UiRect KnobRectTransform { get; set; } = null!;
    [field: Designed] public Label TextLabelComponent { get; set; } = null!;
    [field: Designed] public Color OffColor { get; set; } = ColorLibrary.Grey;
    [field: Designed] public Color OnColor { get; set; } = ColorLibrary.Blue;

    /// <summary>Anchor of the text while the switch is off: on the side without the knob.</summary>
    [field: Designed] public Vector2 TextAnchorOff { get; set; } = new(1, 0.5f);
    [field: Designed] public Vector2 TextAnchorOn { get; set; } = new(0, 0.5f);

    private UiRect TextRectTransform => TextLabelComponent.Rect;

    public void SetSize()
    {
        var width = MathF.Max(WidthOf(true), WidthOf(false));
        TextRectTransform.SetWidth(width);
        Rect.SetWidth(width + KnobRectTransform.Width + KnobMargin + TextMargin + TextBuffer);
        Rect.MarkLayout();
        knobPositionOn = Rect.Width - KnobRectTransform.Width - KnobMargin;
        AnimateToggle(Toggle.IsOn);

        float WidthOf(bool isOn)
        {
            UpdateLocalizedText(isOn);
            return TextRectTransform.PreferredWidth;
        }
    }

    public void AnimateToggle(bool isOn)
    {
        SetKnobPosition(isOn ? knobPositionOn : KnobMargin);
        UpdateLocalizedText(isOn);
        SetTextAnchor(isOn);
        SetTextPosition(isOn ? TextMargin : -TextMargin);
        SetColor(isOn);
    }

    public void UpdateLocalizedText(bool isOn) => TextLabelComponent.Text = (isOn ? "MOSK_UI/Switch Yes" : "MOSK_UI/Switch No").Localize();
    public void SetKnobPosition(float x) => KnobRectTransform.SetAnchoredXPosition(x);
    public void SetTextPosition(float x) => TextRectTransform.SetAnchoredXPosition(x);
    public void SetColor(bool isOn) => Image.Tint = isOn ? OnColor : OffColor;

    public void SetTextAnchor(bool isOn) =>
        TextRectTransform.AnchorLow = TextRectTransform.AnchorHigh = TextRectTransform.Pivot = isOn ? TextAnchorOn : TextAnchorOff;

    protected override void Created()
    {
        Toggle.Changed += AnimateToggle;
        LocalizationManagerFacade.OnLanguageChangedEvent += OnLanguageChanged;
    }

    protected override void Enabled() => SetSize();

    protected override void Destroyed()
    {
        Toggle.Changed -= AnimateToggle;
        LocalizationManagerFacade.OnLanguageChangedEvent -= OnLanguageChanged;
    }

    private void OnLanguageChanged(Locale locale) => SetSize();
}
