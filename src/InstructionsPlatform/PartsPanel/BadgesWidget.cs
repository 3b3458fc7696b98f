using System.Globalization;
using System.Numerics;
using DesignSystem.Tokens;
using DesignSystem.Widgets;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using Foundation.Logging;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Steps;
using UiTools.Display;

namespace InstructionsPlatform.PartsPanel;

internal sealed class BadgesWidgetAgent()
    : Agent<IBadgesWidgetControl>(static made =>
        new BadgesWidgetControl(made.Presentation<BadgesWidgetPresentation>(), new(), made.Parent));

public sealed class BadgesWidgetControl(BadgesWidgetPresentation presentation, Abstraction abstraction, IMediator parent)
    : Control<BadgesWidgetPresentation, Abstraction>(presentation, abstraction, parent), IBadgesWidgetControl
{
    public void SetBiBadges(BiStep biStep, bool animate)
    {
        // The bricks of further copies come from the bags of the first copy's steps.
        IEnumerable<int> bags = biStep is QbxfStep { ActualBricksInMultiBuilds.Count: > 0 } ? biStep.Bags
            : biStep.Bricks.Where(static brick => brick is { IsStickerBrick: false, Bag: not null })
                .Select(static brick => (int)brick.Bag!.Number).Where(biStep.Bags.Contains);
        SetBags([.. bags.Distinct()], biStep.Bricks.Any(static brick => brick is { IsLooseBrick: true, IsStickerBrick: false }), animate);
    }

    public bool IsEmpty() => Presentation.IsEmpty();
    public void SetBags(IReadOnlyList<int> bags, bool showLooseBricksBadge, bool animate) =>
        Presentation.ShowBadges(bags, showLooseBricksBadge, animate);
    public void SetMaxWidth(float width) => Presentation.SetMaxWidth(width);
}

/// <summary>Shows a row of bags with their numbers; loose bricks come last.</summary>
public sealed class BadgesWidgetPresentation : Presentation
{
    private const double Short = 0.25, Long = 0.5;
    private const float Fall = 300;

    private readonly List<BagBadge> badges = [];
    private int[] bags = [];
    private Picture? loose;
    private float maxWidth = float.PositiveInfinity;
    private Sequence? swap;

    [field: Designed] internal Shape Content { get; set; } = null!;
    [field: Designed] internal Row Container { get; set; } = null!;

    private static (float Badge, float Single, float Several, float Corners) Now =>
        DisplayUtility.IsTablet() ? (48, 12, 16, 20) : (38, 8, 12, 16);

    public bool IsEmpty() => badges.Count == 0 && loose is null;

    public void SetMaxWidth(float width)
    {
        if (maxWidth == width) return;
        maxWidth = width;
        Resize();
    }

    public void ShowBadges(IReadOnlyList<int> shown, bool showLoose, bool animate)
    {
        int[] sorted = [.. shown.Order()];
        if (sorted.SequenceEqual(bags) && showLoose == loose is not null) return;
        animate &= !sorted.SequenceEqual(bags);
        var wasEmpty = IsEmpty();
        swap?.CompleteAll(); // the next step may have come during the animation
        swap = null;
        bags = sorted;

        var labels = GetBagLabels(sorted);
        if (animate && labels.Count == 0 && !showLoose)
        {
            Leave();
            return;
        }
        while (badges.Count > labels.Count)
        {
            badges[^1].Object.DestroyNow();
            badges.RemoveAt(badges.Count - 1);
        }
        var changed = new List<(int At, string Label)>();
        foreach (var (i, label) in labels.Index())
        {
            ZEKOLogger.LogDebug(ZORVPlatformLogCategories.EOP,
                $"Processing badge:  Label: {label} - Badges processed: {i} - ChildCount{Container.Object.ChildCount}");
            if (i < badges.Count && animate) changed.Add((i, label));
            else if (i < badges.Count) badges[i].PrintLabel(label);
            else badges.Add(NewBadge(label));
        }
        if (showLoose && loose is null) loose = Container.Object.Put<Picture>("LooseBrickBadge", static one =>
        {
            one.Sprite = Packaged.Load<Sprite>("DesignSystem/Badges/LooseBricks");
            one.KeepsAspect = true;
        });
        else if (!showLoose && loose is not null)
        {
            loose.Object.DestroyNow();
            loose = null;
        }
        if (loose is not null) loose.Object.ChildIndex = Container.Object.ChildCount - 1;
        Content.Object.Active = !IsEmpty();
        Content.Place.LocalScale = animate && wasEmpty ? Vector3.Zero : Vector3.One;
        Resize();
        if (changed.Count > 0 || animate && wasEmpty) Swap(changed);
    }

    /// <summary>Returns a label for each bag; three or more consecutive numbers are combined into a range.</summary>
    public static List<string> GetBagLabels(IReadOnlyList<int> sorted)
    {
        var labels = new List<string>();
        for (var i = 0; i < sorted.Count; i++)
        {
            var first = sorted[i];
            while (sorted.Count > 2 && i + 1 < sorted.Count && sorted[i + 1] == sorted[i] + 1) i++;
            labels.Add(first == sorted[i]
                ? first.ToString(CultureInfo.InvariantCulture)
                : string.Create(CultureInfo.InvariantCulture, $"{first}-{sorted[i]}"));
        }
        return labels;
    }

    private BagBadge NewBadge(string label)
    {
        ZEKOLogger.LogDebug(ZORVPlatformLogCategories.EOP, $"Showing badge {label}");
        var badge = Container.Object.Put<BagBadge>("BagBadge");
        badge.PrintLabel(label);
        return badge;
    }

    /// <summary>Lets the row shrink until it is gone.</summary>
    private void Leave()
    {
        BagBadge[] leaving = [.. badges];
        var (leavingLoose, request) = (loose, BeginHighRefreshRate(HighRefreshRateType.TwoDimensional));
        badges.Clear();
        loose = null;
        swap = new Sequence().Append(Content.Place.ScaleTo(0, Short).WhenCompleted(() =>
        {
            foreach (var badge in leaving) badge.Object.DestroyNow();
            leavingLoose?.Object.DestroyNow();
            Content.Object.Active = false;
        }));
        swap.On(this).WhenEnded(request.Dispose);
    }

    /// <summary>
    /// Animates the change: the row is resized, and one after the other new bags fall in from above and old ones fall out.
    /// </summary>
    private void Swap(List<(int At, string Label)> changed)
    {
        var request = BeginHighRefreshRate(HighRefreshRateType.TwoDimensional);
        swap = new Sequence();
        swap.Append(Content.Place.ScaleTo(1.5f, Short));
        foreach (var (at, label) in changed)
        {
            var (old, fresh) = (badges[at], NewBadge(label));
            fresh.SetIgnoreLayout(true);
            fresh.Object.Active = false;
            badges[at] = fresh;
            var from = Vector2.Zero;
            swap.Append(Tween.Over(Long, () =>
            {
                from = old.Rect.Position2;
                old.SetIgnoreLayout(true);
                fresh.Object.Active = true;
                fresh.Rect.AnchorLow = old.Rect.AnchorLow;
                fresh.Rect.AnchorHigh = old.Rect.AnchorHigh;
                fresh.Rect.Pivot = old.Rect.Pivot;
                fresh.Rect.ExtraSize = old.Rect.ExtraSize;
            }, part =>
            {
                fresh.Rect.Position2 = from + new Vector2(0, Fall * (1 - part));
                old.Rect.Position2 = from - new Vector2(0, Fall * part);
                old.Object.GetOrAdd<UiGroup>().Opacity = 1 - part;
            }).With(Ease.OutBack).WhenCompleted(() =>
            {
                var place = old.Object.ChildIndex;
                old.Object.DestroyNow();
                fresh.Object.ChildIndex = place;
                fresh.SetIgnoreLayout(false);
            }));
        }
        swap.Append(Content.Place.ScaleTo(1, Short));
        swap.On(this).WhenEnded(request.Dispose);
    }

    private void Resize()
    {
        var count = badges.Count + (loose is null ? 0 : 1);
        if (count == 0) return;
        var (badge, single, several, corners) = Now;
        var (padding, spacing) = (count > 1 ? several : single, Space.Between.Xs4);
        var natural = padding * 2 + badge * count + spacing * (count - 1);
        var (width, height) = (MathF.Min(maxWidth, natural), single * 2 + badge);
        var part = width / natural;
        foreach (var child in Container.Object.Children) child.Rect.ExtraSize = new(badge * part);
        (Container.Padding, Container.Spacing) = (Padding.Sides((int)(padding * part)), spacing * part);
        Content.Corners = corners;
        Rect.Pin(new(0, 1), default, new(width, height));
    }
}

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class BadgesWidgetTemplate
{
    public static BadgesWidgetPresentation Make()
    {
        var root = SceneObject.NewUi("BadgesWidget");
        root.Add<Canvas>();
        var content = root.Put<Shape>("Content", static one => one.Tint = Colors.Gray50);
        content.Object.Active = false; // a set without bags never shows any
        content.Rect.Fill();
        var row = content.Object.Put<Row>("Bags", static row =>
        {
            row.Align = Align.Middle;
            row.SizesWidth = false;
            row.SizesHeight = false;
        });
        row.Rect.Fill();
        return root.Add<BadgesWidgetPresentation>(one => (one.Content, one.Container) = (content, row));
    }
}
