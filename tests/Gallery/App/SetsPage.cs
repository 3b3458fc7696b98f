using App.Sets;
using App.UI.Texts;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;

namespace Gallery.App;

public sealed class SetsPage : LocalizedPage
{
    public override string Title => "Every set with all that belongs to it";

    protected override void BuildContent(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var view = root.PutScrollView("Sets");
        view.Rect.Fill();
        view.Content!.Get<Column>()!.Spacing = 16;
        view.Content!.Get<Column>()!.Padding = new(24, 24, 24, 24);
        foreach (var set in new MoskContentDataStore().LoadAll()) PutSet(view.Content!, set);
    }

    private static void PutSet(SceneObject list, MoskContentData set)
    {
        var card = list.Put<Shape>($"{set}", shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
        card.Add<Row>(row => (row.Padding, row.Spacing, row.Align) = (new(20, 20, 20, 20), 20, Align.Left));
        foreach (var part in (string[])["Box", "Model"]) PutPicture(card, $"{set}_{part}", 220, 168);
        var words = card.Put<Column>("Words", column => column.Spacing = 8).Object;
        words.PutLabel("Number", $"{set} · {set.BiomeType} · {set.ContentType}", 16, 700);
        words.PutText("Name", "MOSK_BI/" + set.MoskCatalogData.LocalizationTag, 28, 700);
        var lessons = words.Put<Row>("Lessons", row => row.Spacing = 20).Object;
        foreach (var lesson in set.TrainingData.Lessons)
        {
            var column = lessons.Put<Column>("Lesson", column => column.Spacing = 4).Object;
            column.PutText("Title", "MOSK_TRAINING/" + lesson.LocalizationTag, 16);
            var exercises = column.Put<Row>("Exercises", row => row.Spacing = 8).Object;
            foreach (var exercise in lesson.Exercises)
                if (exercise.IconAddress is { } icon) PutPicture(exercises, icon, 88, 72);
        }
    }

    private static void PutPicture(SceneObject parent, string name, float width, float height)
    {
        if (Packaged.Load<Sprite>(name) is not { } sprite) return;
        var picture = parent.Put<Picture>(name, picture => (picture.Sprite, picture.KeepsAspect) = (sprite, true));
        picture.Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (width, height));
    }
}
