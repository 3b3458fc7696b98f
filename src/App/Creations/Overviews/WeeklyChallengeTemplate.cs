using System.Numerics;
using App.Creations.Scrolling;
using App.Creations.Tiles;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace App.Creations.Overviews;

[Template("Screens/WeeklyChallenge", Label = NavigationView.ScreenTemplateLabel)]
internal static class WeeklyChallengeTemplate
{
    internal const string Next = "M6 24 H41 M28 10 L42 24 L28 38";
    private const float Tilt = 4.3f;

    internal static ScreenWeeklyChallengeOverview Make()
    {
        var root = ScreenBuilding.New("WeeklyChallenge", "");
        var view = OverviewBuilding.PutView(root, 0);
        var (left, wide, gap, inset) = Device.IsTablet ? (104, 400, 48, 16) : (76, 250, 36, 8);
        var (page, height) = (view.Content!, Device.Points.Y - 2 * ScreenBuilding.Edge);
        var row = page.Get<Row>()!;
        (row.Padding, row.Spacing) = (row.Padding with { Left = left }, gap);

        // A darker background behind the photos that scrolls with them.
        var wall = page.Put<Shape>("Wall", shape => (shape.Tint, shape.CatchesTouches) = (Color.Hex("A4D0EB"), false));
        wall.Object.Add<SizeHints>().IgnoreLayout = true;
        (wall.Rect.AnchorLow, wall.Rect.AnchorHigh, wall.Rect.Pivot) = (new(0, 0.5f), new(0, 0.5f), new(0, 0.5f));
        wall.Rect.Position2 = new(left + wide + gap / 2f + (Device.IsTablet ? 0 : 4), 0);
        wall.Rect.ExtraSize = new(8000, Device.Points.Y * 2);
        wall.Rect.LocalRotation = Turn.About(Vector3.UnitZ, -Tilt);

        var card = page.Put<Shape>("Challenge", shape => (shape.Corners, shape.Shadow) = (Device.IsTablet ? 24 : 16, 4)).Object;
        card.Add<SizeHints>(hints => (hints.Width, hints.Height) = (wide, height));
        var picture = MathF.Round(height * (Device.IsTablet ? 0.53f : 0.44f));
        var frame = card.Put<Shape>("Frame", shape =>
        {
            shape.Corners = Device.IsTablet ? 16 : 12;
            shape.Tint = Color.Hex("E3F2FB");
        }).Object;
        frame.Rect.Fill(inset, height - picture - inset, inset, inset);
        frame.Add<Mask>();
        var image = frame.Put<Picture>("Picture");
        image.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, 16 / 9f));
        var title = card.PutLabel("Title", "", Device.IsTablet ? 32 : 20, 700);
        var below = height - picture - inset - (Device.IsTablet ? 20 : 6);
        var line = Device.IsTablet ? 48 : 28;
        (title.Wraps, title.Stand, title.SmallestSize) = (false, TextStand.Capitals, 14);
        title.Rect.Fill(inset + 8, below - line, inset + (Device.IsTablet ? 8 : 18), height - below); // on phones the arrow is beside it
        var body = card.PutLabel("Body", "", Device.IsTablet ? 20 : 14);
        (body.SmallestSize, body.Stand) = (11, TextStand.Top);
        body.Rect.Fill(inset + 8, inset, inset + (Device.IsTablet ? 40 : 8), height - below + line + (Device.IsTablet ? 8 : 2));
        (title.Tint, body.Tint) = (ColorLibrary.AlmostBlack, ColorLibrary.AlmostBlack);

        var size = Device.IsTablet ? 56 : 40;
        var skip = card.PutRoundButton("Skip", Next, ButtonLook.Second);
        skip.Rect.Pin(new(1, 0.5f), new(size / 2f, 0), new(size));
        skip.Content!.FindBelow<LineIcon>()!.Size = size * 0.57f;
        skip.WidenTouch(new(size));
        skip.Object.Add<ButtonAudio>();

        var scroll = OverviewBuilding.PutTiles<ContentScroll>(view);
        var add = AddNewCreationButton.Put(page.Child("Grid")!, UiScreenType.WeeklyChallenge, "MOSK_UI/Add Yours");
        scroll.PlacesBefore = 1;
        var close = root.PutBackButton(LineIcon.Cross);
        return root.Add<ScreenWeeklyChallengeOverview>(screen =>
        {
            screen.SetPlace(UiScreenType.WeeklyChallenge, "");
            screen.ContentScroll = scroll;
            screen.SpriteImage = image;
            screen.TitleText = title;
            screen.BodyText = body;
            (screen.CloseButton, screen.SkipToContentButton, screen.AddNewCreationButton) = (close, skip, add);
            screen.RemoteUserCreationButton = Templates.Find(nameof(PostTemplate))!;
            screen.LocalUserCreationButton = Templates.Find(nameof(OwnCreationTemplate))!;
            screen.AutoScroller = root.Add<OverviewAutoScroller>(scroller =>
            {
                scroller.ContentScroll = scroll;
                scroller.ScrollContentRect = page.Rect;
                scroller.ObjectsToScrollPast = [card.Rect];
                scroller.Background = card.Rect;
                // After scrolling, the first column is where the card was.
                scroller.SpacingBetweenObjectsToScrollPast = wide + gap - 104 - 360 + 1;
            });
        });
    }
}
