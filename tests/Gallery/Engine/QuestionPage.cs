using App.Utility;
using Engine;
using Engine.Controls;
using Engine.Objects;

namespace Gallery.Engine;

public sealed class QuestionPage : GalleryPage
{
    public override string Title => "A question of the machine, in front of everything";

    private const string Short = "Switch Bluetooth on in the settings, so that your figure can be found.";

    private Label answer = null!;

    public override IEnumerable<PageState> States =>
    [
        new("Ask again", () => Ask(Short)), new("With more words", () => Ask(string.Join(' ', Enumerable.Repeat(Short, 7)))),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        answer = root.PutLabel("Answer", "", 28, 700);
        answer.Align = TextAlign.Centre;
        answer.Rect.Fill();
        root.Add<Closer>();
        Ask(Short);
    }

    private async void Ask(string text)
    {
        Scenes.FindObject("Dialog")?.DestroyNow();
        string[] buttons = ["Not now", "Open settings"];
        var chosen = await Dialog.Ask("Bluetooth is off", text, buttons);
        if (answer.Exists()) answer.Text = buttons[chosen];
    }

    /// <summary>Closes the question when the page is left, because questions outlive scenes.</summary>
    private sealed class Closer : Component
    {
        protected override void Destroyed() => Scenes.FindObject("Dialog")?.DestroyNow();
    }
}
