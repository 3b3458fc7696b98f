using App.Creations.Saving;
using App.Creations.ScoreBar;
using App.Utility;
using Engine;
using Engine.Controls;
using Engine.Layout;
using Engine.Machine;
using Engine.Objects;
using Engine.Pictures;

namespace App.Tests.Creations;

public sealed class ScreenshotTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

    private sealed class Busy : Component
    {
        public static int Count { get; set; }
        protected override void Created() => Count++;
    }

    [Fact]
    public void A_photo_shows_only_the_card()
    {
        Window.Open("Photo", offscreen: true);
        var screen = Canvas.New("Screen").Object;
        screen.Add<Shape>().Tint = ColorLibrary.Blue;
        var (red, green) = (Card("Red"), Card("Green"));
        (red.Tint, green.Tint) = (ColorLibrary.Red, ColorLibrary.Green);
        green.Object.Put<CreationScorebarManager>("Scorebar").Object.Active = false;
        green.Object.Add<Busy>();
        screen.Put<Shape>("Popup").Rect.Fill(); // in front of the cards
        Busy.Count = 0;

        var view = Templates.Copy<ScreenshotView>();
        var controller = new ScreenshotController(view);
        foreach (var (card, color) in ((Shape, Engine.Maths.Color)[])[(red, ColorLibrary.Red), (green, ColorLibrary.Green)])
        {
            var photo = Texture.FromFile(controller.CreateScreenshot(card.Object).Bytes)!;
            Assert.Equal((600, 400), (photo.Width, photo.Height));
            var middle = photo[300, 200];
            Assert.Equal((color.R, color.G, color.B), (middle.R, middle.G, middle.B));
        }
        var copy = Assert.Single(view.ParentContent.Object.Children.ToArray());
        Assert.Equal(("Green(Clone)", 1.06f), (copy.Name, copy.FindBelow<CreationScorebarManager>(Inactive.Include)!.Place.LocalScale.X));
        Assert.Equal(0, Busy.Count);

        green.Object.Child("Scorebar")!.Rect.SetWidth(580);
        controller.CreateScreenshot(green.Object);
        var wide = view.ParentContent.Object.FindBelow<CreationScorebarManager>(Inactive.Include)!;
        Assert.True(wide.Rect.Width * wide.Place.LocalScale.X <= 600, "The card's edges would cut off its ends.");

        Shape Card(string name)
        {
            var card = screen.Put<Shape>(name);
            card.Rect.ExtraSize = new(600, 400);
            return card;
        }
    }
}
