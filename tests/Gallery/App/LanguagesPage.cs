using App.UI.Texts;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace Gallery.App;

public sealed class LanguagesPage : LocalizedPage
{
    public override string Title => "Texts that follow the language";

    protected override void BuildContent(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = Look.PaleBlue);
        var card = root.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (24, 4));
        card.Object.Add<Column>(column => (column.Padding, column.Spacing) = (24, 16));
        card.Object.Add<FitContent>(fit => (fit.Width, fit.Height) = (Fit.Preferred, Fit.Preferred));
        card.Object.Add<LocaleChangedRebuilder>();
        foreach (var term in (string[])["MOSK_UI/Ok", "MOSK_UI/Cancel", "MOSK_UI/Done", "MOSK_UI/Switch Yes", "MOSK_UI/Switch No"])
            card.Object.PutText(term, term, 28, 700);
    }
}
