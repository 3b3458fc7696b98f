using App.Sets;
using App.Utility;
using Engine.Controls;
using Engine.Injection;
using Engine.Objects;

namespace Desktop.Bench;

/// <summary>Holds a set's box before the device's camera.</summary>
internal sealed class CameraCard : Component
{
    private DropDown choice = null!;
    private IReadOnlyList<string> sets = [];

    public static CameraCard Put(SceneObject parent) => Lifecycle.Build(() =>
    {
        var card = parent.PutCard("Camera", height: 52).Object.Add<CameraCard>();
        card.Build();
        return card;
    });

    protected override void Late()
    {
        // The app knows its sets a moment after the bench stands.
        if (sets.Count > 0 || Services.Current?.Find<ContentIndex>() is not { } contents) return;
        var all = contents.All.Values.Where(set => !set.IsHidden && set.IsIdentifierBaseSku).ToList();
        sets = [.. all.Select(set => set.ContentIdentifier)];
        choice.Options = [choice.Options[0],
            .. all.Select(set => $"{set.ContentIdentifier} {("MOSK_BI/" + set.MoskCatalogData.LocalizationTag).Localize()}"),
            "Another code".Local()];
    }

    private void Build()
    {
        Object.PutText("Camera", weight: 700, size: 18).At(12, 14, 100, 24);
        choice = Object.PutSmallDropDown("Held", ["No set"]).At(120, 8, 260, 36);
        choice.Changed += Hold;
        CameraScene.Clear();
    }

    private void Hold(int chosen)
    {
        if (chosen == 0) CameraScene.Clear();
        else if (chosen <= sets.Count) CameraScene.Hold(sets[chosen - 1]);
        else CameraScene.HoldAnotherCode();
    }
}
