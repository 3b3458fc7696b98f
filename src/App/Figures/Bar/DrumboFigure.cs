using App.Figures.Pictures;
using App.Toys;
using DeviceSdk.Figures;
using Engine.Motion;
using Engine.Objects;

namespace App.Figures.Bar;

/// <summary>
/// A place for one figure in the figure bar. The figure rises from behind the bar's lower edge, and sinks there to change its costume.
/// </summary>
public sealed class DrumboFigure : Component
{
    public const double AnimationDuration = 0.3;
    private const float Shown = 1, Hidden = 0;

    private OutfitValue outfitValue;

    /// <summary>The friend for which the place is kept, if there is one.</summary>
    private FigureType? missing;
    private Tween? motion;

    /// <summary>The part that slides. It fills the place, or lies one height below it.</summary>
    [field: Designed] public UiRect Container { get; set; } = null!;
    [field: Designed] public FigureImageSelector FigureImageSelector { get; set; } = null!;
    [field: Designed] public FigureCustomIcon FigureCustomIcon { get; set; } = null!;

    /// <summary>Null while the place is free.</summary>
    public IFigureModel? FigureModel { get; private set; }

    public static OutfitValue GetFigureOutfitValue(IFigureModel figureModel) =>
        figureModel.TryGet<OutfitValue>(out var outfit) ? outfit : OutfitValue.NoOutfit;

    public void Show(IFigureModel figureModel)
    {
        if (missing is not null)
        {
            ChangeFigure(figureModel);
            return;
        }
        FigureModel = figureModel;
        outfitValue = GetFigureOutfitValue(figureModel);
        ShowIfAssigned();
    }

    /// <summary>Keeps the free place for a friend that has not come yet.</summary>
    public void KeepFor(FigureType friend)
    {
        missing = friend;
        ShowIfAssigned();
    }

    public void ShowIfAssigned()
    {
        if (FigureModel is null && missing is null) return;
        SetFigureSprite(); // a change of costume may have been pending
        Play(AnimateFigureVerticalAnchor(AnimationDuration, Shown));
        UpdateIcon();
    }

    public void Hide(double duration)
    {
        FigureCustomIcon.HideDeviceIcon();
        Play(AnimateFigureVerticalAnchor(duration, Hidden));
    }

    public void HideIfUnassigned()
    {
        if (FigureModel is null && missing is null) Hide(AnimationDuration);
    }

    public void Remove()
    {
        (FigureModel, missing) = (null, null);
        Hide(AnimationDuration);
    }

    /// <summary>Shows another figure in this place.</summary>
    public void ChangeFigure(IFigureModel figureModel)
    {
        (FigureModel, missing) = (figureModel, null);
        UpdateOutfitOnFigure(GetFigureOutfitValue(figureModel));
        UpdateIcon();
    }

    public void UpdateOutfitOnFigure(OutfitValue newOutfit)
    {
        outfitValue = newOutfit;
        if (!Container.Object.ActiveInScene)
        {
            SetFigureSprite();
            return;
        }
        Play(new Sequence()
            .Append(AnimateFigureVerticalAnchor(AnimationDuration, Hidden))
            .AppendCall(SetFigureSprite)
            .Append(AnimateFigureVerticalAnchor(AnimationDuration, Shown)));
    }

    public void RefreshOutfitView(OutfitValue newOutfit) => outfitValue = newOutfit;

    public bool IsAssignedDeviceId(string deviceId) => FigureModel?.DeviceID == deviceId;

    public void UpdateIcon() => FigureCustomIcon.UpdateFigureCustomIcon(FigureModel?.DeviceName);

    public Sequence AnimateFigureVerticalAnchor(double duration, float edgeAnchor) => new Sequence()
        .Append(Tween.To(() => Container.AnchorHigh, value => Container.AnchorHigh = value,
            Container.AnchorHigh with { Y = edgeAnchor }, duration))
        .Join(Tween.To(() => Container.AnchorLow, value => Container.AnchorLow = value,
            Container.AnchorLow with { Y = edgeAnchor - 1 }, duration));

    protected override void Started() => Hide(0);

    private void SetFigureSprite()
    {
        if (missing is { } friend) FigureImageSelector.ShowSilhouette(friend);
        else FigureImageSelector.SetFigureSprite(outfitValue, FigureModel?.FigureType ?? FigureType.Unknown);
    }

    /// <summary>Ends the running motion first: two at once would pull the figure in both directions.</summary>
    private void Play(Tween next)
    {
        motion?.Kill();
        motion = next.On(this);
    }
}
