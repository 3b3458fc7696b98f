using DesignSystem.Panels;
using DesignSystem.Resources;
using DesignSystem.Tokens;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

namespace DesignSystem.Widgets;

public sealed record ProgressBarOptions
{
    /// <summary>Whether the bar is thin and flat, for white surfaces.</summary>
    public bool OnWhite { get; init; }
    public Types.Knob Knob { get; init; } = Types.Knob.Sparkle;

    /// <summary>The colour of the filled part; null for the usual one.</summary>
    public Color? FillColor { get; init; }

    /// <summary>A picture to show in place of <see cref="Knob"/>.</summary>
    public SpriteData? OverwriteIconSpriteData { get; init; }

    public SpriteData? GetKnob() => OverwriteIconSpriteData ?? TessaroResources.Instance.GetKnob(Knob);
}

/// <summary>A track that fills from the left, with a knob at the end of the fill.</summary>
public sealed class ProgressBar : Component
{
    /// <summary>On white surfaces, the gap between the end of the fill and the track.</summary>
    private const float Gap = 4;

    [Designed] private ProgressBarOptions options = new();
    [Designed] private float progress = 0.4f;
    private StylizedPanel? frame;
    private StylizedPanel track = null!, fill = null!;
    private Picture knob = null!;

    public ProgressBarOptions GetOptions() => options;

    public void SetOptions(ProgressBarOptions options)
    {
        this.options = options;
        Build();
    }

    public float GetProgress() => progress;

    /// <param name="progress">From 0 to 1. An empty bar still shows a dot.</param>
    public void SetProgress(float progress)
    {
        this.progress = progress;
        if (frame is not null) ShowProgress();
    }

    protected override void Created() => Build();
    protected override void SizeChanged() => ShowProgress();

    private void Build()
    {
        if (frame is null)
        {
            frame = Object.Part<StylizedPanel>("Background");
            track = frame.Object.Part<StylizedPanel>("Empty");
            fill = track.Object.Part<StylizedPanel>("Fill");
            knob = frame.Object.Part<Picture>("Knob");
            foreach (var panel in new[] { frame, track, fill }) panel.Rect.Fill();
        }
        Rect.SetHeight(TessaroResources.GetProgressBarHeight(options.OnWhite));
        var insets = TessaroResources.GetProgressBarInsets(options.OnWhite);
        track.Rect.Fill(insets.Left, insets.Bottom, insets.Right, insets.Top);
        // All three parts have fully rounded ends.
        var round = StylizedPanelOptions.RoundingOf(BorderRadius.Round);
        frame.SetOptions(TessaroResources.GetProgressBarFrame(options.OnWhite) with { Rounding = round });
        track.SetOptions(TessaroResources.GetProgressBarTrack(options.OnWhite) with { Rounding = round });
        var usual = TessaroResources.GetProgressBarFill(options.OnWhite) with { Rounding = round };
        fill.SetOptions(options.FillColor is { } color ? usual with { PrimaryColor = color, SecondaryColor = Color.White } : usual);

        var sprite = options.GetKnob();
        knob.Object.Active = sprite is not null;
        if (sprite is not null)
        {
            sprite.ShowOn(knob);
            knob.Rect.ExtraSize = sprite.FitSpriteDataInWidth(sprite.DefaultWidth);
        }
        ShowProgress();
    }

    private void ShowProgress()
    {
        var (width, height) = (track.Rect.Width, track.Rect.Height);
        var free = Math.Clamp(width * (1 - progress), 0, MathF.Max(0, width - height));
        fill.Rect.Fill(right: free);
        if (options.OnWhite && free > Gap && width - free > height + Gap)
        {
            fill.SetSecondaryColor(Colors.OffWhite);
            fill.SetPadding(new Insets(0, 0, Right: Gap, 0));
        }
        else fill.SetPadding(default(Insets));
        knob.Rect.Position2 = new(Math.Clamp(height / 2 + width / 2 - free, -width / 2, width / 2), 0);
    }
}
