using System.Numerics;
using App.UI;
using App.UI.Buttons;
using App.UI.Navigation.Screens;
using App.UI.Tweeners;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.Field.Catalogue;

/// <summary>
/// Shows the footer of a set's page in a panel above the page, as the footer itself may be far below. While the panel is open, the footer
/// is moved into it; it comes from its place on the page, and returns there.
/// </summary>
public sealed class ContentManager : Component, IOpenOverPage
{
    private SceneObject? home;
    private int place;

    [field: Designed] public Button CloseButton { get; set; } = null!;
    [field: Designed] public Shape Darkening { get; set; } = null!;
    [field: Designed] public LocalPositionTweener Holder { get; set; } = null!;

    /// <summary>The content that is moved into the panel.</summary>
    [field: Designed] public SceneObject Managed { get; set; } = null!;

    /// <summary>True also while the panel still moves.</summary>
    public bool IsOpen => home is not null;

    public void Open()
    {
        if (IsOpen) return;
        var from = Rect.PointToLocal(Managed.Rect.PointToWorld(new((Managed.Rect.Min + Managed.Rect.Max) / 2, 0)));
        Holder.OutPosition = new(from.X, MathF.Max(from.Y, -Device.Points.Y)); // if that is out of sight, from just below the screen
        (home, place) = (Managed.Parent, Managed.ChildIndex);
        Managed.MoveUnder(Holder.Object);
        Managed.Rect.Pin(new(0.5f), default, new(Holder.Rect.Width, Managed.Rect.PreferredHeight));
        Managed.ChildIndex = 0; // drawn below the close button at the panel's corner
        Object.Active = true;
        Darkening.Tint = ColorLibrary.Scrim.WithOpacity(0);
        Darkening.FadeTo(ColorLibrary.Scrim.A, MotionStyle.Slide).On(Darkening);
        Holder.TweenIn();
    }

    /// <summary>Also hides the button that opens the panel, as there is nothing left to manage.</summary>
    public void CloseForGood(Button opener)
    {
        opener.Object.Active = false;
        Close();
    }

    public void Close()
    {
        if (home is null || Holder.IsTweening) return;
        Darkening.FadeTo(0, MotionStyle.PopOut).On(Darkening);
        Holder.TweenOut(setInactiveWhenOut: false);
    }

    public void CloseImmediate()
    {
        Object.Active = false;
        if (home is null) return;
        Managed.MoveUnder(home);
        Managed.ChildIndex = place;
        home = null;
    }

    protected override void Created()
    {
        CloseButton.Clicked += Close;
        Darkening.Object.Get<Button>()!.Clicked += Close; // a tap beside the panel
        Holder.OnTweenedOut = CloseImmediate;
    }

    /// <summary>Follows the content, which loses a row when its videos are deleted.</summary>
    protected override void Late()
    {
        var height = Managed.Rect.PreferredHeight;
        if (home is not null && Managed.Rect.Height != height) Managed.Rect.ExtraSize = Managed.Rect.ExtraSize with { Y = height };
    }
}

[Template]
internal static class ContentManagerTemplate
{
    internal static ContentManager Make()
    {
        var root = SceneObject.NewUi("ContentManager");
        root.Rect.Fill();
        // Not around the panel: a tap on that would close it.
        var scrim = root.Put<Shape>("Darken", shape => shape.Tint = ColorLibrary.Scrim);
        scrim.Rect.Fill();
        scrim.Object.Add<Button>();
        var holder = new SceneObject("Holder", root);
        holder.Rect.Pin(new(0.5f), default, new(Device.IsTablet ? 760 : 560, 200));
        var close = holder.PutRoundButton("Close", LineIcon.Cross);
        close.Rect.Pin(Vector2.One, new(0, 44), new(Device.IsTablet ? 56 : 44));
        if (!Device.IsTablet) close.Content!.Get<Row>()!.Padding = 10;
        close.WidenTouch(close.Rect.ExtraSize);
        close.Object.Add<ButtonAudio>();
        root.Active = false;
        return root.Add<ContentManager>(panel =>
        {
            (panel.Darkening, panel.CloseButton) = (scrim, close);
            panel.Holder = holder.Add<LocalPositionTweener>(tweener =>
            {
                tweener.UseAnchoredPosition = true;
                tweener.InPosition = default;
                tweener.OutPosition = new(0, -Device.Points.Y);
                tweener.InDuration = MotionStyle.Slide;
                tweener.OutDuration = 0.2f;
            });
        });
    }

    /// <summary>A button with a gear for opening the panel, at the upper right by default.</summary>
    internal static Button PutManageButton(this SceneObject root)
    {
        var button = root.PutBackButton();
        button.Object.Name = "Manage";
        button.Rect.Pin(Vector2.One, new(-ScreenBuilding.Edge), button.Rect.ExtraSize);
        button.Content!.DeleteChildren();
        button.Content!.Put<Picture>("Icon", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("icons/gear");
            picture.Tint = ColorLibrary.Blue;
            picture.KeepsAspect = true;
        });
        return button;
    }
}
