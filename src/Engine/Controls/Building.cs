/*
 * Assembles buttons, switches, sliders, input fields, drop-downs and scroll views from scene
 * objects, shapes, labels and layout components. A composite method first creates the root object
 * and its visible parts, then adds the main component last, so that the component can be handed
 * parts that already exist. These methods do their work inside Lifecycle.Build, and the round
 * button nests one such build in another. Colours taken from Look.Now are read once, while the
 * control is built. The class holds no state; afterwards the returned component is the way to the
 * parts.
 */
using System.Numerics;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Controls;

/// <summary>
/// Adds ready-made controls in the house style below an object. Each method returns the main component; its place, size and look can be
/// changed afterwards.
/// </summary>
public static class Building
{
    /// <summary>Adds a child with one component; <paramref name="fill"/> sets its designed values before any hook runs.</summary>
    public static T Put<T>(this SceneObject parent, string name, Action<T>? fill = null) where T : Component, new() =>
        new SceneObject(name, parent).Add(fill);

    public static Label PutLabel(this SceneObject parent, string name, string text, float size = 20, int weight = 500) =>
        parent.Put<Label>(name, label => (label.Text, label.Size, label.Weight) = (text, size, weight));

    /// <summary>
    /// Adds a button as wide as its text and icon need, with a face 56 high. The icon is a path for <see cref="LineIcon"/>.
    /// </summary>
    public static Button PutButton(this SceneObject parent, string name, string text, ButtonLook? look = null, string? icon = null) =>
        Lifecycle.Build(() =>
        {
            var made = new SceneObject(name, parent);
            // Only the corners are set here; Button.ShowState writes the tint, the lip and its
            // colour from the button's look.
            var face = made.Add<Shape>(shape => shape.Corners = 20);
            // Text and icon sit on an object of their own because Button.Sink moves the content's
            // position by the same depth as the face sinks.
            var content = new SceneObject("Content", made);
            content.Rect.Fill();
            // Button.WishFor passes on the wish of this object, so the padding and spacing here
            // become part of the button's width.
            content.Add<Row>(row => (row.Padding, row.Spacing, row.Align) = (Padding.Sides(24), 8, Align.Middle));
            if (icon is not null) content.Put<LineIcon>("Icon", line => line.Path = icon);
            // Empty text adds no label at all, which PutRoundButton relies on to get a button with
            // only an icon. Neither label nor icon gets a colour here, since ShowState tints both
            // with the look's ink.
            if (text.Length > 0)
                content.Put<Label>("Text", label =>
                {
                    label.Text = text;
                    label.Size = 22;
                    label.SmallestSize = 16;
                    label.Weight = 700;
                    label.Wraps = false;
                    label.Stand = TextStand.Capitals;
                    label.Align = TextAlign.Centre;
                });
            var button = made.Add<Button>(button =>
            {
                button.Face = face;
                button.Content = content;
                // A look is always given, because with a null one ShowState returns at once and
                // the face would keep its untouched colours.
                button.Look = look ?? ButtonLook.Second;
            });
            // Measured only now, since WishFor returns SizeWish.None until Content is assigned.
            // The width is written once; a text changed later does not rewrite it here.
            made.Rect.ExtraSize = new(button.WishFor(Axis.Horizontal).Preferred, Button.Height);
            return button;
        });

    /// <summary>Lets a small button take touches around it as well, so that a finger meets it.</summary>
    /// <param name="size">The button's size.</param>
    /// <param name="scale">The scale at which the button is drawn.</param>
    public static void WidenTouch(this Button button, Vector2 size, float scale = 1)
    {
        const float smallest = 48;
        // Half of what is missing on each axis, as a negative inset, or zero where the button is
        // large enough. At scale 1 a size of 32 × 60 gives (-8, 0), which widens the area to 48 ×
        // 60. At scale 0.5 the target is 48 / 0.5 = 96, so that it measures 48 as drawn. The scale
        // must be above zero.
        var inset = Vector2.Min(Vector2.Zero, (size - new Vector2(smallest / scale)) / 2);
        if (inset == Vector2.Zero) return;
        // Invisible, and there only to be touched. Each call adds another such child, so call this
        // once per button.
        var touch = button.Object.Put<Shape>("Touch", static shape => shape.Tint = Color.Clear);
        touch.Rect.Fill(inset.X, inset.Y, inset.X, inset.Y);
        // Keeps a layout on the button's object from arranging this child, which would undo the
        // negative insets.
        touch.Object.Add<SizeHints>(static hints => hints.IgnoreLayout = true);
    }

    /// <summary>Adds a round button that shows only an icon.</summary>
    public static Button PutRoundButton(this SceneObject parent, string name, string icon, ButtonLook? look = null) => Lifecycle.Build(() =>
    {
        var button = parent.PutButton(name, "", look ?? ButtonLook.Plain, icon);
        // Face and Content cannot be null here, because PutButton has just assigned both.
        button.Face!.Corners = Corners.Pill;
        // Replaces the wide side padding of a text button: 56 - 2 × 12 leaves 32 for the icon.
        button.Content!.Get<Row>()!.Padding = 12;
        // Overwrites the width that PutButton measured, making the button 56 × 56.
        button.Rect.ExtraSize = new(Button.Height);
        return button;
    });

    /// <summary>Adds a switch, 84 × 48.</summary>
    public static Toggle PutToggle(this SceneObject parent, string name, bool isOn = false) => Lifecycle.Build(() =>
    {
        var made = new SceneObject(name, parent);
        made.Rect.ExtraSize = new(84, 48);
        var face = made.Add<Shape>(shape => shape.Corners = Corners.Pill);
        var knob = made.Put<Shape>("Knob", shape => shape.Corners = Corners.Pill);
        // In a height of 48 this leaves 5 above and below the knob.
        knob.Rect.ExtraSize = new(38);
        // Repeats the size set on the Rect, for a parent that lays out its children; change both
        // together.
        made.Add<SizeHints>(hints => (hints.Width, hints.Height) = (84, 48));
        return made.Add<Toggle>(toggle =>
        {
            (toggle.Face, toggle.Knob) = (face, knob.Object);
            toggle.SetSilently(isOn);
        });
    });

    /// <summary>Adds a slider with a knob of 44.</summary>
    public static Slider PutSlider(this SceneObject parent, string name, float low = 0, float high = 1, float value = 0) =>
        Lifecycle.Build(() =>
        {
            var made = new SceneObject(name, parent);
            made.Rect.ExtraSize = new(320, 56);
            made.Add<Shape>().Tint = Maths.Color.Clear; // the whole height catches touches
            var track = made.Put<Shape>("Track", shape => (shape.Corners, shape.Tint) = (Corners.Pill, Look.Now.Track));
            var fill = made.Put<Shape>("Fill", shape => shape.Corners = Corners.Pill);
            foreach (var line in new[] { track, fill })
            {
                (line.Rect.AnchorLow, line.Rect.AnchorHigh) = (new(0, 0.5f), new(1, 0.5f));
                line.Rect.ExtraSize = new(0, 12);
            }
            var knob = made.Put<Shape>("Knob", shape => (shape.Corners, shape.Lip) = (Corners.Pill, 4));
            knob.Rect.ExtraSize = new(44);
            made.Add<SizeHints>(hints => (hints.Width, hints.Height) = (320, 56));
            return made.Add<Slider>(slider =>
            {
                slider.Fill = fill.Object;
                slider.Knob = knob.Object;
                slider.Low = low;
                slider.High = high;
                // Comes after the parts and the range, so that the value meets the final Low and
                // High.
                slider.SetSilently(value);
            });
        });

    /// <summary>Adds a field for one line of text, 56 high.</summary>
    public static TextInput PutTextInput(this SceneObject parent, string name, string hint = "", string text = "") => Lifecycle.Build(() =>
    {
        var made = new SceneObject(name, parent);
        made.Rect.ExtraSize = new(320, 56);
        var face = made.Add<Shape>(shape => (shape.Corners, shape.Tint, shape.RingColor) = (20, Look.Now.Inset, Look.Now.Focus));
        var view = new SceneObject("View", made);
        // Insets the text from the rounded face; at 320 × 56 the masked view is 280 × 48.
        view.Rect.Fill(20, 4, 20, 4);
        view.Add<Mask>();
        var shown = Line(view, "Text", text);
        // Lies exactly over the text, as Line makes both fill the view; TextInput receives both.
        var hinted = Line(view, "Hint", hint);
        hinted.Tint = Look.Now.Faint;
        made.Add<SizeHints>(hints => (hints.Width, hints.Height) = (320, 56));
        return made.Add<TextInput>(input =>
        {
            (input.Label, input.Hint, input.Face) = (shown, hinted.Object, face);
            input.SetSilently(text);
        });
    });

    /// <summary>Adds a field that opens a list of choices, 56 high.</summary>
    public static DropDown PutDropDown(this SceneObject parent, string name, IReadOnlyList<string> options, int value = 0) =>
        Lifecycle.Build(() =>
        {
            var made = new SceneObject(name, parent);
            made.Rect.ExtraSize = new(240, 56);
            made.Add<Shape>(shape =>
            {
                shape.Corners = 20;
                shape.Ring = 2;
                shape.RingGap = -2;
                shape.RingColor = Look.Now.Line;
            });
            // Starts empty, because the text to show comes from the options and the value given to
            // DropDown below.
            var label = Line(made, "Text", "");
            // Replaces the full fill from Line. The 56 kept free on the right holds the arrow,
            // which is 28 wide and set 16 in from the edge, so that long text does not run beneath
            // it.
            label.Rect.Fill(20, 0, 56, 0);
            var arrow = made.Put<LineIcon>("Arrow", icon => (icon.Path, icon.Width) = (LineIcon.Down, 5));
            arrow.Rect.Pin(new(1, 0.5f), new(-16, 0), new(28));
            made.Add<SizeHints>(hints => (hints.Width, hints.Height) = (240, 56));
            return made.Add<DropDown>(choice =>
            {
                (choice.Label, choice.Arrow, choice.Options) = (label, arrow, options);
                // The value is an index into the options, so they are assigned first.
                choice.SetSilently(value);
            });
        });

    /// <summary>
    /// Adds a scroll view whose content is a column (or, sideways, a row) that grows with its children: <c>view.Content!.PutLabel(…)</c>.
    /// </summary>
    public static ScrollView PutScrollView(this SceneObject parent, string name, bool sideways = false) => Lifecycle.Build(() =>
    {
        var made = new SceneObject(name, parent);
        made.Add<Shape>().Tint = Maths.Color.Clear; // catches drags that begin between the children
        made.Add<Mask>();
        var content = new SceneObject("Content", made);
        if (sideways)
        {
            content.Add<Row>();
            // Anchored along the left edge from bottom to top: the height follows the view, and
            // the width starts at zero and is left to FitContent.
            content.Rect.AnchorLow = Vector2.Zero;
            content.Rect.AnchorHigh = Vector2.UnitY;
            content.Rect.Pivot = Vector2.UnitY;
            content.Rect.ExtraSize = Vector2.Zero;
        }
        else
        {
            content.Add<Column>(column => column.StretchesWidth = true);
            // Anchored along the top edge: the width follows the view. With the pivot at the top
            // left, growing content extends downwards and its beginning stays in place.
            content.Rect.AnchorLow = Vector2.UnitY;
            content.Rect.AnchorHigh = Vector2.One;
            content.Rect.Pivot = Vector2.UnitY;
            content.Rect.ExtraSize = Vector2.Zero;
        }
        // Fits only the scrolling axis to the children; the other stays free, so that the anchors
        // above decide it.
        content.Add<FitContent>(fit => (fit.Width, fit.Height) = sideways ? (Fit.Preferred, Fit.Free) : (Fit.Free, Fit.Preferred));
        return made.Add<ScrollView>(view => (view.Content, view.Sideways, view.Upright) = (content, sideways, !sideways));
    });

    /// <summary>
    /// Makes a label of one unwrapped line that fills its parent; callers may change its Rect
    /// afterwards.
    /// </summary>
    private static Label Line(SceneObject parent, string name, string text)
    {
        var label = parent.Put<Label>(name, label => (label.Text, label.Wraps, label.Stand) = (text, false, TextStand.Capitals));
        label.Rect.Fill();
        return label;
    }
}
