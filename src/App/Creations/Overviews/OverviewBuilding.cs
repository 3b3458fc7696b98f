using App.Creations.Scrolling;
using App.Creations.Tiles;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;

namespace App.Creations.Overviews;

/// <summary>Builds pages with framed photos in rows that scroll sideways.</summary>
internal static class OverviewBuilding
{
    private const float TileRatio = 1.28f;

    private static int Rows => Device.IsTablet ? 3 : 2;
    private static int Gap => Device.IsTablet ? 20 : 14;

    /// <summary>A page with its name above the photos.</summary>
    internal static (SceneObject Root, ScrollView View, Button Close) New(UiScreenType type, string term)
    {
        var root = ScreenBuilding.New($"{type}", "");
        var top = Device.IsTablet ? 96 : 60;
        var view = PutView(root, top);
        root.PutTitle(term);
        return (root, view, root.PutBackButton());
    }

    internal static ScrollView PutView(SceneObject root, float top)
    {
        var view = root.PutScrollView("Tiles", sideways: true);
        view.Rect.Fill(0, 0, 0, top);
        var edge = (int)ScreenBuilding.Edge;
        view.Content!.Get<Row>()!.Padding = new(edge, top > 0 ? 8 : edge, edge, edge);
        return view;
    }

    /// <summary>The photos, followed by empty tiles.</summary>
    internal static T PutTiles<T>(ScrollView view) where T : ContentScroll, new()
    {
        var (top, padding) = (-view.Rect.OffsetHigh.Y, view.Content!.Get<Row>()!.Padding);
        var height = (Device.Points.Y - top - padding.Along - (Rows - 1) * Gap - Button.Lip) / Rows;
        var grid = view.Content!.Put<Grid>("Grid", grid =>
        {
            grid.Cell = new(MathF.Round(height * TileRatio), MathF.Floor(height));
            grid.Spacing = new(Gap);
            grid.Rows = Rows;
            grid.GoesDownFirst = true;
        }).Object;
        grid.Add<ChildTransformRotater>(rotater => rotater.CounterClockwise = true);
        return Fill<T>(view, grid);
    }

    internal static T Fill<T>(ScrollView view, SceneObject grid) where T : ContentScroll, new() => view.Object.Add<T>(scroll =>
    {
        scroll.ScrollRect = view;
        scroll.ButtonPlacementStrategy = scroll.PlaceholderPlacementStrategy = view.Object.Add<TransformCardPlacingStrategy>(strategy =>
            strategy.ContentTransform = grid);
        scroll.CreationPlaceholder = Templates.Find(nameof(CreationPlaceholder))!;
        scroll.PlaceholderIconProvider = Packaged.Load<PlaceholderIconProvider>(nameof(PlaceholderIconProvider))!;
    });

    /// <summary>Places the screen over the community and below a single creation.</summary>
    internal static void SetPlace(this NavigationScreenBase screen, UiScreenType type, string analyticsEvent)
    {
        (screen.ScreenType, screen.NavigationAnalyticsEvent) = (type, analyticsEvent);
        (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 1);
        screen.DefaultTransitionInType = TransitionConfigType.SlideInFromBottom;
        screen.DefaultTransitionOutType = TransitionConfigType.SlideOutToBottom;
    }
}
