using App.Configuration;
using App.Debugging;
using App.UI.CanvasCamera;
using App.UI.Navigation;
using App.UI.Navigation.Transitions;
using App.UI.Notifications;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Injection;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
using Foundation.Logging;

namespace App.Start;

/// <summary>Where the app begins: its scenes, of which the first loads the others.</summary>
public static class AppScenes
{
    /// <summary>Opens the app in the program's window. The link with which the program was started is available from the host.</summary>
    public static void Open()
    {
        Scenes.Keep(new SceneObject("Log").Add<MoskLogInitializer>().Object);
        Add(MoskScene.SPLASH, MakeSplash);
        Add(MoskScene.ENTRY, MakeEntry);
        Add(MoskScene.UI, MakeUi);
        AddTabs();
        Services.OpenSmall();
        Scenes.Load(SceneUtility.GetSceneName(MoskScene.SPLASH));
    }

    /// <summary>
    /// Adds the scenes of the tabs. Each is loaded while its tab is open, and destroys the objects created in it when it is unloaded.
    /// </summary>
    internal static void AddTabs()
    {
        Add(MoskScene.PLAYCENTER, static () => { });
        Add(MoskScene.COMMUNITY, static () => { });
    }

    private static void Add(MoskScene scene, Action make) => Scenes.Add($"Scenes/{SceneUtility.GetSceneName(scene)}.plovo", make);

    private static void MakeSplash()
    {
        FriendsOnMeadow.Put(NewCanvas("Splash", order: 0));
        new SceneObject("EntrySceneLoader").Add<EntrySceneLoader>();
    }

    /// <summary>Shows the splash scene's picture with a loading bar, in front of everything until the first screen arrives.</summary>
    private static void MakeEntry()
    {
        var canvas = NewCanvas("UISceneLoader", order: 1);
        // Hidden behind the picture: the graphics driver needs long for its first line, and nothing is animated here yet.
        canvas.Put<LineIcon>("FirstLine", icon => icon.Path = LineIcon.Plus).Rect.Pin(new(0.5f), default, new(32));
        FriendsOnMeadow.Put(canvas);
        var track = canvas.Put<Shape>("ProgressBar", shape =>
        {
            shape.Corners = Corners.Pill;
            shape.Tint = ColorLibrary.Silver;
            shape.Ring = 4;
            shape.RingColor = ColorLibrary.White;
        }).Object;
        track.Rect.Pin(new(0.5f, 0), new(0, Device.IsTablet ? 68 : 24), new(Device.IsTablet ? 400 : 240, 16));
        track.Add<Mask>();
        var fill = track.Put<Picture>("Fill", picture =>
        {
            picture.Sprite = Bar;
            picture.Style = PictureStyle.Filled;
            picture.Tint = ColorLibrary.Progress;
            picture.Filled = 0;
        });
        fill.Rect.Fill();
        canvas.Add<UISceneLoader>(loader => loader.ProgressBarFillImage = fill);
    }

    private static void MakeUi()
    {
        var view = Templates.Copy<NavigationView>();
        var shared = new SceneObject("TimelineBindings", view.Object);
        var cover = shared.Add<TimelineBindingTarget>(target =>
        {
            target.BindingTrackId = "FadeLayer";
            target.ComponentToBind = view.FadeLayerImage;
        });
        shared.Add<TimelineGlobalBindingContainer>(container => container.FadeLayerImageBindingTarget = cover);
        view.Object.Add<CanvasCameraSource>(source => source.CanvasCamera = Camera.ForUi("CanvasCamera"));
        var notices = NewCanvas("Notices", order: 1); // in front of popups too
        Templates.Copy<NoInternetConnectionNotification>(notices);
        Templates.Copy<News>(notices);
        Services.OpenLarge();
        if (DeveloperMode.IsOn) NewCanvas("Developers", order: 90).Add<DebugMenu>(); // in front of everything else
    }

    private static Sprite Bar =>
        Sprite.FromSvg(
            """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 16"><rect width="40" height="16" fill="#FFFFFF"/></svg>""")!;

    private static SceneObject NewCanvas(string name, int order)
    {
        var canvas = Canvas.New(name, order).Object;
        canvas.Add<CanvasScale>();
        return canvas;
    }
}
