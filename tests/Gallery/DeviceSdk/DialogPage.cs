using App.Utility;
using DeviceSdk.Dialogs;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace Gallery.DeviceSdk;

public sealed class DialogPage : GalleryPage
{
    public override string Title => "The device kit's own dialog";

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var home = new SceneObject("AudioRecorderCanvas", root);
        home.Rect.Fill();
        home.Add<Canvas>();
        Show();
    }

    public override IEnumerable<PageState> States => [new("Again", Show)];

    private static void Show() => DialogController.Instance.DisplayYesNoOptionDialog("Switch the hub off?",
        "It stops its motors and forgets which of them were joined.", null, null);
}
