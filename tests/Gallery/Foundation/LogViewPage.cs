using App.Utility;
using Engine.Controls;
using Engine.Objects;
using Foundation.Logging;
using Foundation.Logging.Appenders;

namespace Gallery.Foundation;

public sealed class LogViewPage : GalleryPage
{
    private readonly ILog radio = LogManager.GetLogger(typeof(Radio)), shelf = LogManager.GetLogger(typeof(Shelf));

    public override string Title => "The log on the device";

    public override IEnumerable<PageState> States =>
    [
        new("A line", () => radio.Info($"Packet {DateTime.Now.Millisecond} arrived")),
        new("A warning", () => shelf.Warn("The file was damaged; its copy was taken")),
        new("Something fatal", () => radio.Fatal("The radio is gone")),
        new("250 lines", () =>
        {
            for (var i = 0; i < 250; i++) radio.Debug($"Line {i}");
        }),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        LogManager.RootLevel = LogLevel.VERBOSE;
        LogManager.RemoveAppender(LogManager.GetAppender<RuntimeLogViewAppender>());
        LogManager.UseRuntimeLogView(shownByDefault: true);
        radio.Verbose("→ 05 00 01 02 06");
        radio.Debug("The figure answered after 32 ms");
        radio.Info("Connected to Varno");
        shelf.Warn("The file was damaged; its copy was taken");
        shelf.Error("The picture could not be fetched: the network is gone, and so is everything that came with it, which is a long line");
        radio.Fatal("The radio is gone");
    }

    private static class Radio;
    private static class Shelf;
}
