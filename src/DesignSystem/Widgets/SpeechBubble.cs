using DesignSystem.Panels;
using DesignSystem.Resources;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;

namespace DesignSystem.Widgets;

public sealed record SpeechBubbleOptions
{
    public string Text { get; init; } = "";

    /// <summary>Whether the pointer is at the lower right instead of the lower left.</summary>
    public bool OnRight { get; init; }

    /// <summary>Whether the icon has the text's colour.</summary>
    public bool ColorizeIcon { get; init; } = true;
    public Types.Size Size { get; init; } = Types.Size.Medium;

    /// <summary>The icon after the text. Without an icon the bubble does not react to taps.</summary>
    public Types.Icon Icon { get; init; } = Types.Icon.Pen;
    public Types.ColorStyle ColorStyle { get; init; } = Types.ColorStyle.Emphasis;

    /// <summary>A picture to show in place of <see cref="Icon"/>.</summary>
    public SpriteData? OverwriteIconSpriteData { get; init; }

    public SpriteData? GetIcon() => OverwriteIconSpriteData ?? TessaroResources.Instance.GetIcon(Icon);
}

/// <summary>A short text with a pointer to something below it.</summary>
public sealed class SpeechBubble : Component, ITakesClicks
{
    private const float PointerPart = 1 / 5.71f, PointerOut = 0.7f, SmallestText = 6;

    [Designed] private SpeechBubbleOptions options = new();
    private StylizedPanel? background;
    private Picture pointer = null!, icon = null!;
    private Row content = null!;
    private Label text = null!;

    public event Action? OnClick;

    public SpeechBubbleOptions GetOptions() => options;

    public void SetOptions(SpeechBubbleOptions options)
    {
        this.options = options;
        Build();
    }

    public void SetText(string text) => SetOptions(options with { Text = text });
    public void EnableIcon(bool enable) => SetOptions(options with { Icon = enable ? Types.Icon.Pen : Types.Icon.None });

    void ITakesClicks.Clicked(Pointer pointer)
    {
        if (options.GetIcon() is not null && OnClick is { } listeners) Guard.Run(listeners, this);
    }

    protected override void Created() => Build();

    private void Build()
    {
        if (background is null)
        {
            background = Object.Part<StylizedPanel>("Background");
            background.Rect.Fill();
            pointer = background.Object.Part<Picture>("Pointer");
            content = Object.Part<Row>("Content", static row => row.Align = Align.Middle);
            content.Rect.Fill();
            text = content.Object.Part<Label>("Text", static label =>
            {
                label.SmallestSize = SmallestText;
                label.Wraps = false;
                label.Align = TextAlign.Centre;
                label.Stand = TextStand.Capitals;
            });
            icon = content.Object.Part<Picture>("Icon");
        }
        var colors = Tokens.Background.GetColorConfiguration(options.ColorStyle);
        var height = TessaroResources.GetSpeechBubbleHeight(options.Size);
        background.SetOptions(TessaroResources.GetSpeechBubbleBackgroundStyle(options.ColorStyle) with { Rounding = height });
        var padding = TessaroResources.GetSpeechBubbleContentPadding(options.Size);
        content.Padding = Padding.Sides((int)padding.X);
        content.Spacing = TessaroResources.GetSpeechBubbleContentSpacing(options.Size);

        text.Object.Active = options.Text.Length > 0;
        (text.Text, text.Tint) = (options.Text, colors.Text);
        text.SetTextStyle(TessaroResources.GetTextStyleSpeechBubbleFromSize(options.Size));

        var sprite = options.GetIcon();
        icon.Object.Active = sprite is not null;
        icon.Tint = options.ColorizeIcon ? colors.Text : Color.White;
        sprite?.ShowOn(icon, TessaroResources.GetTextStyleButtonFromSize(options.Size).Size);

        Rect.SetHeight(height);
        var isStretched = Rect.AnchorHigh.X - Rect.AnchorLow.X > 0.01f;
        if (!isStretched) Rect.SetWidth(MathF.Max(TessaroResources.GetButtonSize(options.Size), content.Rect.PreferredWidth));
        ShowPointer(colors.Background, height, padding.X);
    }

    private void ShowPointer(Color color, float height, float padding)
    {
        var sprite = TessaroResources.Instance.GetSpeechBubblePointer();
        pointer.Object.Active = sprite is not null;
        if (sprite is null) return;
        sprite.ShowOn(pointer);
        pointer.Tint = color;
        var size = sprite.FitSpriteDataInHeight(height * PointerPart);
        var side = options.OnRight ? 1 : 0;
        // The pointer is mirrored about its middle: about its left edge it would move away from its place.
        (pointer.Rect.AnchorLow, pointer.Rect.AnchorHigh, pointer.Rect.Pivot) = (new(side, 0), new(side, 0), new(0.5f, 0));
        pointer.Rect.ExtraSize = size;
        pointer.Rect.Position2 = new((options.OnRight ? -1 : 1) * (padding + size.X / 2), -PointerOut * size.Y);
        pointer.Rect.LocalScale = new(options.OnRight ? -1 : 1, 1, 1);
    }
}
