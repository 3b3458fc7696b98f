/*
 * Reads the supported locales from the setup data and puts a flag and a display name for each into
 * a grid on a card.
 */
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using ServiceSdk.Configuration;
using ServiceSdk.Localization;

namespace Gallery.ServiceSdk;

public sealed class LocalesPage : GalleryPage
{
    public override string Title => "The languages on offer, with their flags";

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var card = root.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
        // Two columns give a card width of 2 * 240 + 16 + 2 * 24 = 544.
        card.Add<Grid>(grid =>
        {
            grid.Cell = new(240, 56);
            grid.Spacing = new(16);
            grid.Columns = 2;
            grid.Padding = 24;
        });
        // Lets the card grow with the number of languages: five need three rows, so 3 * 56 + 2 *
        // 16 + 2 * 24 = 248 in height.
        card.Add<FitContent>(fit => (fit.Width, fit.Height) = (Fit.Preferred, Fit.Preferred));
        foreach (var locale in new LocalizationManager(SetupData.Load()!.SupportedLocales).SupportedLocales)
        {
            var row = card.Put<Row>(locale.FullLocale, row => (row.Spacing, row.Align) = (16, Align.Left)).Object;
            row.Put<Picture>("Flag", picture => picture.Sprite = locale.Flag);
            row.PutLabel("Name", locale.DisplayName, 22, 700);
        }
    }
}
