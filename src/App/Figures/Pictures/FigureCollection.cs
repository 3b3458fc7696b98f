using System.Numerics;
using App.Toys;
using Engine.Controls;
using Engine.Objects;

namespace App.Figures.Pictures;

/// <summary>Shows its object only for one type of figure.</summary>
public sealed class FigureToggle : Component
{
    [field: Designed] public FigureType FigureType { get; set; }

    public void Toggle(FigureType figureType) => Object.Active = figureType == FigureType;
}

/// <summary>One figure's picture, with the display on its belly.</summary>
public sealed class FigureManager : Component
{
    [field: Designed] public FigureToggle FigureToggle { get; set; } = null!;
    [field: Designed] public BellyScreenView BellyScreenView { get; set; } = null!;
}

/// <summary>Pictures of all figure types, of which one is visible at a time.</summary>
public sealed class FigureCollection : Component
{
    [field: Designed] public List<FigureManager> Figures { get; set; } = [];

    public void ToggleFigure(FigureType figureType)
    {
        foreach (var figure in Figures) figure.FigureToggle.Toggle(figureType);
    }

    public void InitializeBellyScreenOnFigure(FigureType figureType) => ShowBellyScreen(figureType, BellyScreenState.ConnectToDevice);

    public void ShowBellyScreen(FigureType figureType, BellyScreenState state) =>
        Figures.Find(figure => figure.FigureToggle.FigureType == figureType)?.BellyScreenView.Show(state);

    internal static FigureCollection Put(SceneObject parent, FigureMood mood)
    {
        var all = new SceneObject("Figures", parent);
        return all.Add<FigureCollection>(collection =>
        {
            foreach (var constants in FigureConstants.FigureConstantsCollection)
                collection.Figures.Add(PutFigure(all, (FigureType)constants.SystemDeviceNumber, mood));
        });
    }

    private static FigureManager PutFigure(SceneObject parent, FigureType type, FigureMood mood)
    {
        var figure = parent.Put<Picture>($"{type}", picture =>
        {
            picture.Sprite = FigureFace.Draw(type, mood);
            picture.CatchesTouches = false;
        });
        figure.Rect.Fill();
        // The display has the same place in every figure's drawing.
        var display = figure.Object.Put<Picture>("BellyScreen", picture => picture.CatchesTouches = false);
        display.Rect.AnchorLow = new(196 / 512f, 98 / 512f);
        display.Rect.AnchorHigh = new(316 / 512f, 188 / 512f);
        display.Rect.ExtraSize = Vector2.Zero;
        figure.Object.Active = type == FigureType.Pelto;
        var toggle = figure.Object.Add<FigureToggle>(toggle => toggle.FigureType = type);
        var belly = figure.Object.Add<BellyScreenView>(view => (view.BellyScreen, view.FigureToggle) = (display, toggle));
        return figure.Object.Add<FigureManager>(manager => (manager.FigureToggle, manager.BellyScreenView) = (toggle, belly));
    }
}
