using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;

namespace App;

/// <summary>What stands on the device until the first screen has loaded: the figures on their meadow.</summary>
public sealed class SplashScreen : IProgramStart
{
    private const float Width = 1280, Height = 800;

    public void Start()
    {
        var canvas = Canvas.New("Splash").Object;
        canvas.Add<CanvasScale>(scale => (scale.Kind, scale.DesignSize, scale.HeightPart) = (ScaleKind.Design, new(Width, Height), 1));
        var meadow = Put("Meadow", "pictures/meadow");
        meadow.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, Width / Height));
        foreach (var (name, x) in ((string, float)[])[("varno", -300), ("pelto", 0), ("lirra", 300)])
        {
            Put("Shadow", "pictures/shadow").Rect.Pin(new(0.5f, 0), new(x, 126), new(214, 34));
            Put(name, "figures/" + name).Rect.Pin(new(0.5f, 0), new(x, 120), new(340));
        }

        Picture Put(string name, string picture) => canvas.Put<Picture>(name, shown => shown.Sprite = Packaged.Load<Sprite>(picture));
    }
}
