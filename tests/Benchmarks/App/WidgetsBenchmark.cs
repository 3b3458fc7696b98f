using App.UI.Buttons;
using App.UI.Decorations;
using App.UI.EllipsisMenu;
using App.UI.Progress;
using App.UI.ScrollViews;
using App.Utility;
using App.Utility.Texts;
using Engine;
using Engine.Content;
using Engine.Controls;
using Engine.Graphics;
using Engine.Layout;
using Engine.Machine;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using SkiaSharp;

namespace Benchmarks.App;

/// <summary>What a frame costs while a widget moves, on a tablet drawn by software.</summary>
internal sealed class WidgetsBenchmark : IBenchmark
{
    private const int Frames = 30;

    public void Run()
    {
        using var run = EngineRun.StartByHand();
        Window.Open("Benchmark", offscreen: true);
        LocalizationManagerFacade.Use(new(["en_GB"]));
        using var surface = SKSurface.Create(Gpu.Skia, false, new SKImageInfo(1280, 800, SKColorType.Rgba8888, SKAlphaType.Premul));

        Show("a swirl behind everything", surface, root =>
        {
            var swirl = Templates.Copy<Swirl>(root);
            swirl.SetColors(Color.White.WithOpacity(0.35f));
            swirl.Rect.LocalScale = new(1.6f);
            return null;
        });
        Show("ten striped bars", surface, root =>
        {
            for (var i = 0; i < 10; i++) Templates.Copy<ProgressBar>(root).Rect.Position2 = new(0, i * 40 - 200);
            return null;
        });
        Show("a menu that folds out and in", surface, root =>
        {
            var menu = Templates.Copy<Menu>(root);
            for (var i = 0; i < 5; i++)
                menu.AddButton(new MenuItemPresetNotLocalized(null, "Something to do", PresetColor.Black), static () => { },
                    Menu.ButtonState.Enabled);
            return frame =>
            {
                if (frame % 20 == 0) menu.ToggleIsOpened(instant: false);
            };
        });
        Show("two lists of buttons that fade at their edges", surface, root =>
        {
            var lists = Enumerable.Range(0, 2).Select(i => PutList(root, i * 250 - 125)).ToArray();
            return frame =>
            {
                foreach (var list in lists) list.Position = new(0, 0.5f + 0.4f * MathF.Sin(frame / 20f));
            };
        });
    }

    private static ScrollView PutList(SceneObject root, float x)
    {
        var list = root.PutScrollView("List");
        list.Rect.ExtraSize = new(230, 700);
        list.Rect.Position2 = new(x, 0);
        var mask = list.Object.Add<Picture>();
        list.Get<Shape>()!.On = false;
        list.Object.Add<ScrollFade>(fade =>
        {
            fade.MaskImage = mask;
            fade.ScrollRect = list;
            fade.TopFadeMask = Packaged.Load<Sprite>("pictures/fade-top");
            fade.BottomFadeMask = Packaged.Load<Sprite>("pictures/fade-bottom");
            fade.TopBottomFadeMask = Packaged.Load<Sprite>("pictures/fade-both");
        });
        for (var i = 0; i < 30; i++) list.Content!.PutExpandableButton(new() { TextTerm = "MOSK_UI/Done" });
        return list;
    }

    private static void Show(string name, SKSurface surface, Func<SceneObject, Action<int>?> build)
    {
        var canvas = Canvas.New(name).Object;
        canvas.Add<Shape>().Tint = ColorLibrary.PaleBlue;
        var move = build(canvas);
        HandClock.Advance(0.1);
        var frame = 0;
        var time = Measure.Milliseconds(() =>
        {
            for (var i = 0; i < Frames; i++)
            {
                move?.Invoke(frame++);
                HandClock.Advance(HandClock.FrameTime);
                Canvases.DrawAll(surface.Canvas);
                surface.Flush();
                Gpu.Skia.Submit(synchronous: true);
            }
        });
        Limits.Check(time / Frames <= 16.7, $"  {name,-48} {time / Frames,5:0.0} ms of a frame's 16.7");
        canvas.DestroyNow();
    }
}
