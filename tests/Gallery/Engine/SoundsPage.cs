using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Media;
using Engine.Objects;

namespace Gallery.Engine;

public sealed class SoundsPage : GalleryPage
{
    public override string Title => "Sounds with all their values, and a mixer";
    public override double BestAfter => 1.2;

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var mixer = new Mixer("Tones", null, "Master").With("Loud", 1).With("Low", 0.2f).With("Off", 0);

        var scroll = root.PutScrollView("Page");
        scroll.Rect.Fill();
        scroll.Content!.Get<Column>()!.Padding = 24;
        var card = scroll.Content!.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
        card.Add<Column>(column => (column.Padding, column.Spacing) = (24, 20));
        var source = card.Add<SoundSource>(source =>
        {
            source.Sound = Tone();
            source.Group = mixer.Group("Master");
            source.Loops = true;
            source.Volume = 0.5f;
        });

        var buttons = Line(card, "Player");
        buttons.PutButton("Play", "Play", ButtonLook.Main, LineIcon.Play).Clicked += () => source.Play();
        buttons.PutButton("Pause", "Pause").Clicked += source.Pause;
        buttons.PutButton("Go on", "Go on").Clicked += source.Resume;
        buttons.PutButton("Stop", "Stop").Clicked += source.Stop;
        buttons.PutButton("Over", "On top").Clicked += () => source.PlayOnce(source.Sound);

        var volume = Line(card, "Volume").PutSlider("Volume", 0, 1, 0.5f);
        volume.Changed += value => source.Volume = value;
        var pitch = Line(card, "Pitch").PutSlider("Pitch", 0.5f, 2, 1);
        pitch.Changed += value => source.Pitch = value;

        var snapshots = Line(card, "Mixer");
        foreach (var name in new[] { "Loud", "Low", "Off" })
            snapshots.PutButton(name, name).Clicked += () => mixer.MoveTo(name, seconds: 1);

        var place = Line(card, "Place");
        var bar = place.PutSlider("Time", 0, (float)source.Sound!.Length);
        bar.Usable = false;
        bar.Object.Add<Follower>(follower => (follower.Source, follower.Bar) = (source, bar));
        source.Play();
    }

    private static SceneObject Line(SceneObject card, string name)
    {
        var row = card.Put<Row>(name, row => (row.Spacing, row.Align) = (16, Align.Left)).Object;
        row.PutLabel("Name", name, 20, 700).Object.Add<SizeHints>().Width = 100;
        return row;
    }

    /// <summary>Creates a sound of four rising notes.</summary>
    private static Sound Tone()
    {
        const int rate = 24_000;
        var samples = new short[rate * 2];
        for (var i = 0; i < samples.Length; i++)
        {
            var (note, within) = (i * 4 / samples.Length, i % (samples.Length / 4) * 4f / samples.Length);
            var pitch = 330 * MathF.Pow(2, new[] { 0, 4, 7, 12 }[note] / 12f);
            samples[i] = (short)(MathF.Sin(i * pitch * MathF.Tau / rate) * 12_000 * (1 - within) * MathF.Min(1, within * 40));
        }
        return new("Four notes", samples, 1, rate);
    }

    private sealed class Follower : Component
    {
        public SoundSource Source = null!;
        public Slider Bar = null!;
        protected override void EachFrame() => Bar.SetSilently((float)Source.Time);
    }
}
