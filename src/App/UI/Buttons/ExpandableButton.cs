using App.UI.Texts;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace App.UI.Buttons;

/// <summary>Template of the labelled button: a face, as large as its content, above a lip.</summary>
[Template]
public static class ExpandableButton
{
    /// <summary>
    /// Puts a ready-to-use labelled button under an object. A row or column that stretches its children stretches the button too.
    /// </summary>
    public static ExpandableButtonManager PutExpandableButton(this SceneObject parent, ButtonData data)
    {
        var made = Templates.Copy<ExpandableButtonManager>(parent);
        made.SetupButton(data);
        return made;
    }

    private static ExpandableButtonManager Make()
    {
        var made = SceneObject.NewUi(nameof(ExpandableButton));
        made.Add<Row>(row => (row.StretchesWidth, row.StretchesHeight) = (true, true));
        // stretched only if the parent group stretches its children
        made.Add<SizeHints>(hints => (hints.FlexibleWidth, hints.FlexibleHeight) = (0, 0));
        made.Add<FitContent>(fit => (fit.Width, fit.Height) = (Fit.Preferred, Fit.Preferred));

        var lip = made.Put<Shape>("HardShadow", shape => shape.Corners = 20);
        lip.Rect.Fill(0, -Button.Lip, 0, Button.Lip);
        lip.Object.Add<SizeHints>().IgnoreLayout = true;
        lip.Object.Add<DeactivateIfDisabled>();

        var face = made.Put<Shape>("Background", shape => shape.Corners = 20).Object;
        face.Add<SizeHints>(hints => hints.Height = Button.Height);
        face.Add<Row>(row => (row.Padding, row.Spacing, row.Align) = (Padding.Sides(24), 8, Align.Middle));
        var left = PutIcon("IconLeft");
        var text = face.PutText("Text", "", 22, 700);
        text.SmallestSize = 16;
        text.Wraps = false;
        text.Stand = TextStand.Capitals;
        text.Align = TextAlign.Centre;
        var right = PutIcon("IconRight");

        var button = made.Add<Button>();
        made.Add<ButtonAudio>();
        made.Add<ExpandableButtonAnimation>().AnimationGroups = [new(face, new(0, Button.Depth, 0))];
        var view = made.Add<ExpandableButtonView>(view =>
        {
            view.HardShadow = lip;
            view.Text = text.Get<Localize>()!;
            view.IconLeft = left;
            view.IconRight = right;
            view.BackgroundColorIfDisabled = face.Add<ColorIfDisabled>();
            view.TextColorIfDisabled = GreyIfDisabled(text);
            view.IconLeftColorIfDisabled = GreyIfDisabled(left);
            view.IconRightColorIfDisabled = GreyIfDisabled(right);
            view.ButtonIconProvider = Packaged.Load<ButtonIconProvider>(nameof(ButtonIconProvider))!;
            view.ButtonStyleProvider = Packaged.Load<ButtonStyleProvider>(nameof(ButtonStyleProvider))!;
        });
        return made.Add<ExpandableButtonManager>(manager => (manager.Button, manager.ButtonView) = (button, view));

        Picture PutIcon(string name)
        {
            var icon = face.Put<Picture>(name);
            icon.Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (32, 32));
            icon.Object.Active = false;
            return icon;
        }

        static ColorIfDisabled GreyIfDisabled(Element graphic) =>
            graphic.Object.Add<ColorIfDisabled>(grey => grey.DisabledColor = ColorLibrary.MidGrey);
    }
}
