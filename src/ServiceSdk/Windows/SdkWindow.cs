using System.Numerics;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using ServiceSdk.Localization;

namespace ServiceSdk.Windows;

/// <summary>
/// A window of the account service: a white card before the darkened app, with a figure that speaks for it. It is made
/// once; its manager opens, hides and closes it.
/// </summary>
public abstract class SdkWindow : Component
{
    private static readonly Ease popIn = Ease.Bezier(0.34f, 1.56f, 0.64f, 1);

    private SceneObject stage = null!;
    private UiGroup group = null!, front = null!;
    private Tween? motion, turning;

    internal UIManager Manager { get; set; } = null!;

    /// <summary>Leads out of the window, as the device's back key does; null where the user has to answer.</summary>
    internal Button? BackButton { get; private set; }

    /// <summary>False also while the window fades away.</summary>
    internal bool IsOpen => Object.ActiveInScene && group.Usable;

    /// <summary>A column that grows with what is put into it.</summary>
    protected SceneObject Card { get; private set; } = null!;

    /// <summary>A tablet has room for everything; a phone needs it smaller.</summary>
    internal static T Choose<T>(T tablet, T phone) => Device.IsTablet ? tablet : phone;

    /// <summary>Lets the card fade away and appear again with other contents, as if it were another window.</summary>
    protected void Turn(Action change)
    {
        EndTurn();
        front.Usable = false; // the second of two quick taps must not reach what takes this place
        turning = new Sequence().Append(Tween.Over(0.12, part => front.Opacity = 1 - part)).AppendCall(() =>
        {
            front.Usable = true;
            change();
        }).Append(Tween.Over(0.24, part =>
        {
            Grow(part);
            front.Opacity = part;
        }).With(popIn)).InRealTime().On(this);
    }

    protected void EndTurn() => turning?.CompleteAll();

    protected string Text(string term) => Manager.Texts.GetText(term);

    internal void Open()
    {
        Show();
        Opened();
    }

    internal void Show()
    {
        Object.Active = true;
        group.Usable = true;
        motion?.Kill();
        EndTurn();
        var opacity = group.Opacity;
        motion = Tween.Over(0.24, part =>
        {
            Grow(part);
            group.Opacity = opacity + (1 - opacity) * part;
        }).With(popIn).InRealTime().On(this);
    }

    internal void Hide()
    {
        if (!IsOpen) return;
        group.Usable = false; // still catches touches: the second of two quick taps must not reach what lies behind
        motion?.Kill();
        var opacity = group.Opacity;
        motion = Tween.Over(0.12, part => group.Opacity = opacity * (1 - part)).InRealTime().On(this)
            .WhenCompleted(() => Object.Active = false);
    }

    internal void Close()
    {
        Hide();
        Closed();
    }

    /// <summary>Puts the window's contents on the card.</summary>
    protected abstract void Build();

    /// <summary>Sets all texts in the current language.</summary>
    protected abstract void ShowTexts();

    /// <summary>Starts afresh; a window that was only hidden goes on where it was.</summary>
    protected virtual void Opened() { }

    /// <summary>Reports the result to the caller that waits for it.</summary>
    protected virtual void Closed() { }

    protected sealed override void Created() => Lifecycle.Build(() =>
    {
        group = Object.Add<UiGroup>();
        group.Opacity = 0;
        Object.Put<Shape>("Scrim", scrim => scrim.Tint = Look.Now.Scrim).Rect.Fill();
        stage = new SceneObject("Stage", Object);
        stage.Rect.Fill();
        front = stage.Add<UiGroup>();
        Card = stage.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (32, 8)).Object;
        Card.Add<Column>(column => (column.Padding, column.Spacing, column.StretchesWidth) = (Choose(40, 16), Choose(16, 8), true));
        Card.Add<FitContent>(fit => fit.Height = Fit.Preferred);
        Build();
        return stage;
    });

    protected override void Enabled()
    {
        Manager.Texts.LanguageChanged += OnLanguageChanged;
        ShowTexts();
    }

    protected override void Disabled() => Manager.Texts.LanguageChanged -= OnLanguageChanged;

    /// <summary>Sets the card's width and puts a figure on its upper edge; on a phone it stands beside the card.</summary>
    protected void PutFigure(string name, float cardWidth)
    {
        var (size, overlap) = Choose((180f, 16f), (210f, 2f));
        Card.Rect.SetWidth(cardWidth);
        var figure = Card.Put<Picture>("Figure", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("figures/" + name);
            picture.CatchesTouches = false;
        });
        figure.Object.Add<SizeHints>(hints => hints.IgnoreLayout = true);
        // Its feet stand a little above the picture's lower edge.
        var feet = size * 30 / 512;
        if (Choose(true, false))
        {
            Card.Rect.Position2 = new(0, -size * 0.35f);
            (figure.Rect.AnchorLow, figure.Rect.AnchorHigh, figure.Rect.Pivot) = (new(0.5f, 1), new(0.5f, 1), new(0.5f, 0));
            (figure.Rect.ExtraSize, figure.Rect.Position2) = (new(size), new(0, -feet - overlap));
        }
        else
        {
            Card.Rect.Position2 = new(size * 0.42f, 0);
            (figure.Rect.AnchorLow, figure.Rect.AnchorHigh, figure.Rect.Pivot) = (Vector2.Zero, Vector2.Zero, new(1, 0));
            (figure.Rect.ExtraSize, figure.Rect.Position2) = (new(size), new(overlap, -feet));
        }
    }

    protected void PutBackButton(string icon)
    {
        BackButton = Object.PutRoundButton("Back", icon);
        BackButton.Rect.Pin(new(0, 1), Choose(new Vector2(24, -24), new Vector2(16, -16)), new(Button.Height));
        BackButton.Clicked += () => Manager.Close(this);
    }

    private void Grow(float part) => stage.Rect.LocalScale = new Vector3(new Vector2(0.8f + 0.2f * part), 1);
    private void OnLanguageChanged(Locale locale) => ShowTexts();
}
