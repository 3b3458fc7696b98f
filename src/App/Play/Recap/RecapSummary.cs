using System.Globalization;
using App.Figures.Pictures;
using App.Toys;
using App.Toys.Levels;
using App.UI.Navigation.Screens;
using App.Utility;
using DeviceSdk.Figures;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using Foundation.Logging;

namespace App.Play.Recap;

/// <summary>The summary of a level: for each figure its coins, and a card for every kind of event.</summary>
/// <param name="next">The button to continue, placed beside the last cards.</param>
internal sealed class RecapSummary(SceneObject parent, SceneObject next, GameModeViewData? gameMode, bool isRace, float scale,
    IMoskLogger logger)
{
    private const int Columns = 5, ColumnsOfTwo = 3;
    private const float Card = 176, LargeCardHeight = 328, Space = 16;

    /// <summary>The width for each of two figures.</summary>
    public const float WidthOfTwo = ColumnsOfTwo * Card + (ColumnsOfTwo - 1) * Space;

    /// <summary>The distance of a single figure's cards from the left edge, where its flag is.</summary>
    public static int LeftOfOne => Device.IsTablet ? 312 : 176;

    private static float WidthOfOne => Device.Points.X - LeftOfOne - ScreenBuilding.Edge;

    private readonly Dictionary<string, (FigureImageSelector Picture, FigureType Type, string Side)> players = [];

    /// <summary>Updates a figure's picture if its costume changes during the recap.</summary>
    public void ShowOutfit(string deviceId, OutfitValue outfit)
    {
        if (!players.TryGetValue(deviceId, out var player)) return;
        player.Picture.SetFigureSprite(outfit, player.Type);
        logger.Debug($"Updated {player.Side}Player: Outfit: {outfit}, FigureType: {player.Type}");
    }

    public void Show(LevelPlayGameEventCollection record)
    {
        var leader = isRace && record.IsMultiplayer ? record.Leader : null;
        foreach (var (i, figure) in record.FigureLevelPlayEvents.Index())
        {
            var column = new SceneObject(figure.DeviceId ?? "Figure", parent);
            column.Add<Column>(made => made.Spacing = Space * scale);
            if (record.IsMultiplayer) PutPlayer(column, figure, hasCrown: figure == leader);
            PutCards(column, figure, record.IsMultiplayer ? ColumnsOfTwo : Columns, isLast: i == record.FigureLevelPlayEvents.Count - 1);
        }
    }

    private void PutPlayer(SceneObject column, FigureLevelPlayEventCollection figure, bool hasCrown)
    {
        var size = Device.IsTablet ? 176 : 144; // two rows of cards fit below
        var line = new SceneObject("Player", column);
        line.Add<SizeHints>(hints => hints.Width = WidthOfTwo * scale);
        line.Add<Row>(row =>
        {
            row.Spacing = 16 * scale;
            row.Align = Align.Middle;
            row.Padding = new(0, (int)(hasCrown || isRace ? 24 * scale : 0), 0, (int)(8 * scale));
        });
        var colors = LevelPlayColorScheme.Of(figure.FigureModel?.FigureType ?? FigureType.Pelto);
        var circle = line.Put<Shape>("Circle", shape =>
        {
            shape.Corners = Corners.Pill;
            shape.Tint = colors.Pale;
            shape.Ring = 8 * scale;
            shape.RingGap = -8 * scale;
            shape.Shadow = 8 * scale;
            shape.ShadowColor = colors.Shadow;
        }).Object;
        circle.Add<SizeHints>(hints => (hints.Width, hints.Height) = (size * scale, size * scale));
        if (figure.FigureModel is { } model)
        {
            var picture = circle.Put<Picture>("Figure", shown => shown.KeepsAspect = true);
            picture.Rect.Fill(-4 * scale, 8 * scale, -4 * scale, -8 * scale);
            var side = players.Count == 0 ? "primary" : "secondary";
            logger.Debug($"Device: {model.DeviceID}, {model.DeviceName}. Is primary device: {players.Count == 0}. Updating {side} icon.");
            players[model.DeviceID] = (picture.Object.Add<FigureImageSelector>(), model.FigureType, side);
            ShowOutfit(model.DeviceID, figure.OutfitValue);
            var sign = FigureCustomIcon.Put(circle, 48 * scale);
            sign.Rect.Pin(new(1, 0), new(2 * scale, 4 * scale), new(48 * scale));
            sign.UpdateFigureCustomIcon(model.DeviceName);
        }
        if (hasCrown)
        {
            var crown = circle.Put<Picture>("Crown", shown =>
            {
                shown.Sprite = Packaged.Load<Sprite>("level-crown");
                shown.KeepsAspect = true;
            });
            crown.Rect.Pin(new(0.5f, 1), new(0, 34 * scale), new(64 * scale, 52 * scale));
        }
        var pill = line.Put<Shape>("Score", shape => (shape.Corners, shape.Shadow) = (Corners.Pill, 6 * scale)).Object;
        pill.Add<Row>(row =>
        {
            row.Padding = new((int)(12 * scale), (int)(10 * scale), (int)(24 * scale), (int)(10 * scale));
            row.Spacing = 12 * scale;
            row.Align = Align.Middle;
        });
        pill.Put<Picture>("Coin", coin => coin.Sprite = Packaged.Load<Sprite>("pictures/coin")).Object.Add<SizeHints>(hints =>
        {
            hints.Width = 52 * scale;
            hints.Height = 52 * scale;
        });
        var score = pill.PutLabel("Count", figure.CoinScore.ToString(CultureInfo.InvariantCulture), 40 * scale, 700);
        (score.Tint, score.Wraps, score.Stand) = (ColorLibrary.AlmostBlack, false, TextStand.Capitals);
    }

    private void PutCards(SceneObject column, FigureLevelPlayEventCollection figure, int columns, bool isLast)
    {
        var summary = RecapEvents.Summary(figure.LevelPlayGameEvents);
        if (columns > ColumnsOfTwo)
        {
            var top = RecapEvents.TopThree(figure.LevelPlayGameEvents);
            logger.Info("Top 3 events: " + string.Join(", ", top));
            if (top.Count > 0)
            {
                var first = PutRow(column, summary.Where(kind => top.Contains(kind.GameEvent)), 304, LargeCardHeight);
                if (top.Count < 3)
                {
                    first.Add<SizeHints>(static hints => hints.Width = WidthOfOne);
                    first.Get<Row>()!.Align = Align.Top;
                }
            }
            // The button to continue is at the lower right even if nothing was collected.
            else new SceneObject("Space", column).Add<SizeHints>(hints => hints.Height = LargeCardHeight * scale);
            summary.RemoveAll(kind => top.Contains(kind.GameEvent));
        }
        // On tablets the button to continue stays visible at the end of the rows, so no card may lie under it. With two figures the first
        // row is above the button, and can be full.
        var beside = isLast && Device.IsTablet ? columns - 1 : columns;
        SceneObject? row = null;
        for (int told = 0, few = columns > ColumnsOfTwo ? beside : columns; told < summary.Count; told += few, few = beside)
            row = PutRow(column, summary.Skip(told).Take(few), Card, 216);
        if (!isLast) return;
        if (row is null || row.Children.Count == columns) row = PutRow(column, [], Card, 216);
        // The button to continue is at the right end, however few cards there are.
        var isAlone = columns > ColumnsOfTwo;
        row.Add<SizeHints>(hints => (hints.Width, hints.FlexibleWidth) = (isAlone ? WidthOfOne : WidthOfTwo * scale, 0));
        if (isAlone && !Device.IsTablet || row.Children.Count < columns - 1)
            new SceneObject("Space", row).Add<SizeHints>(static hints => (hints.Width, hints.FlexibleWidth) = (0, 1));
        next.MoveUnder(row);
    }

    private SceneObject PutRow(SceneObject column, IEnumerable<RecapGameEvent> cards, float width, float height)
    {
        var row = new SceneObject("Row", column);
        row.Add<Row>(made => made.Spacing = Space * scale);
        foreach (var card in cards) RecapElement.Put(row, card, gameMode, width * scale, height * scale, scale);
        return row;
    }
}
