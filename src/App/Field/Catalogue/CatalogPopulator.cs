using System.Collections;
using System.Numerics;
using App.Sets;
using App.UI.Texts;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace App.Field.Catalogue;

/// <summary>
/// Lays out the catalogue's sets in titled rows. There may be hundreds of them, so only sets near the visible area have a card; cards that
/// leave it are reused.
/// </summary>
public sealed class CatalogPopulator : Component
{
    private const int GridCount = 3, Spacing = 16, CardsAtStart = 15;
    private const double LongestWait = 0.5;

    private readonly List<Row> rows = [];
    private readonly List<SceneObject> titles = [];
    private readonly Dictionary<string, Vector2> near = [];
    private readonly Dictionary<string, CatalogCardView> cards = [];
    private readonly Queue<CatalogCardView> catalogCardPool = [];
    private ContentIndex contents = null!;
    private CatalogDataProvider cardDataProvider = null!;
    private int? lastLine;

    private static Vector2 Cell => CatalogCardTemplate.Size + new Vector2(Spacing);
    private static float TitleHeight => Device.IsTablet ? 60 : 40;
    private static float GapBelowRow => Device.IsTablet ? 12 : 6;
    private static float Side => (Device.Points.X - GridCount * Cell.X + Spacing) / 2;

    /// <param name="Top">Distance of the row's cards from the title of the first row.</param>
    private readonly record struct Row(float Top, string[] Skus);

    [field: Designed] public ScrollView ScrollRect { get; set; } = null!;
    [field: Designed] public SizeHints Room { get; set; } = null!;

    /// <summary>All listed sets, row by row.</summary>
    public IEnumerable<IReadOnlyList<string>> Skus => rows.Select(static row => row.Skus);

    public void InjectDependencies(ContentIndex contents, CatalogDataProvider cardDataProvider)
    {
        (this.contents, this.cardDataProvider) = (contents, cardDataProvider);
        // Created with the screen, while the loading bar is shown, so that the catalogue opens without delay.
        for (var i = 0; i < CardsAtStart; i++) Put(Templates.Copy<CatalogCardView>(Object));
    }

    /// <summary>Lists each set in the first row whose filter accepts it. Returns whether there is any set.</summary>
    public bool Populate(IEnumerable<ISkusFilter> filters)
    {
        Clear();
        var skuIdentifiers = cardDataProvider.GetContentIdentifiers();
        HashSet<string> addedSkus = [];
        var bottom = 0f;
        foreach (var filter in filters)
        {
            string[] skus = [.. filter.Filter(skuIdentifiers).Where(addedSkus.Add)];
            if (skus.Length == 0) continue;
            if (filter.TitleTerm is not "") PutTitle(filter.TitleTerm, bottom);
            // Rows without a title begin where the title would be.
            bottom += filter.TitleTerm is "" ? Spacing : TitleHeight;
            rows.Add(new(bottom, skus));
            bottom += (skus.Length + GridCount - 1) / GridCount * Cell.Y - Spacing + GapBelowRow;
        }
        Room.Height = bottom + Spacing;
        ScrollRect.Position = Vector2.UnitY;
        return rows.Count > 0;
    }

    public void Clear()
    {
        rows.Clear();
        foreach (var title in titles) title.Destroy();
        titles.Clear();
        Room.Height = 0;
        lastLine = null;
    }

    /// <summary>Updates the marks of the current cards, which are kept when the rows are filled again.</summary>
    public void RefreshUnlockStates()
    {
        foreach (var card in cards.Values) card.RefreshIcons();
    }

    /// <summary>Puts the first cards before the catalogue is visible, and waits for their pictures, but not for long.</summary>
    public Task PrepareFirstCards()
    {
        PutCards(line: 0);
        var latest = Clock.RealNow + LongestWait;
        return Frames.Until(() => Clock.RealNow >= latest || cards.Values.All(static card => card.IsReady));
    }

    /// <summary>
    /// Puts the first cards before anybody has asked for the catalogue: one in a frame, so that the screen in front stays smooth.
    /// </summary>
    public IEnumerator PrepareAhead()
    {
        FindNear(line: 0);
        foreach (var (sku, place) in near.ToArray())
        {
            if (Object.ActiveInScene || rows.Count == 0) yield break; // opened or emptied meanwhile
            Put(sku, place);
            yield return null;
        }
    }

    protected override void Late()
    {
        var line = (int)MathF.Floor(ScrollRect.Content!.Rect.Position2.Y / Cell.Y);
        if (line == lastLine) return;
        lastLine = line;
        PutCards(line);
    }

    private void PutCards(int line)
    {
        FindNear(line);
        foreach (var (sku, card) in cards)
        {
            if (near.ContainsKey(sku)) continue;
            cards.Remove(sku);
            Put(card);
        }
        foreach (var (sku, place) in near) Put(sku, place);
    }

    private void Put(string sku, Vector2 place)
    {
        if (!cards.TryGetValue(sku, out var card))
        {
            cards[sku] = card = catalogCardPool.TryDequeue(out var free) ? free : Templates.Copy<CatalogCardView>(Object);
            card.Show(contents.FindLast(sku)!);
            card.Object.Active = true;
        }
        card.Rect.Pin(Vector2.UnitY, place, CatalogCardTemplate.Size);
    }

    private void Put(CatalogCardView card)
    {
        card.Object.Active = false;
        catalogCardPool.Enqueue(card);
    }

    /// <summary>One more line of cards on each side counts as near, so that their pictures are loaded before they become visible.</summary>
    private void FindNear(int line)
    {
        near.Clear();
        var (from, to) = ((line - 1) * Cell.Y, (line + 2) * Cell.Y + ScrollRect.Rect.Height);
        foreach (var (top, skus) in rows)
            for (var i = Math.Max(0, (int)MathF.Floor((from - top) / Cell.Y)) * GridCount; i < skus.Length; i++)
            {
                var (column, below) = (i % GridCount, top + i / GridCount * Cell.Y);
                if (below > to) break;
                near[skus[i]] = new(Side + column * Cell.X, -below);
            }
    }

    private void PutTitle(string term, float top)
    {
        var size = Device.IsTablet ? 28 : 20;
        var label = int.TryParse(term, out _) ? Object.PutLabel("Title", term, size, 700) : Object.PutText("Title", term, size, 700);
        (label.Tint, label.Wraps) = (ColorLibrary.DarkBlue, false);
        label.Rect.Pin(Vector2.UnitY, new(Side, -top), new(Device.Points.X - 2 * Side, TitleHeight));
        titles.Add(label.Object);
    }
}
