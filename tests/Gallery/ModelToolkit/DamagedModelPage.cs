/*
 * Writes a changed copy of set 81201 to the user's folder, builds what can be built of it and
 * lists the problems on a card. The page is itself the content checker, so messages gather in
 * problems during the build. The callback of ShowRest then joins them with the missing assets.
 */
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Storage;
using ModelToolkit.Assets;
using ModelToolkit.Model;

namespace Gallery.ModelToolkit;

/// <summary>A model with a door without a bundle, a missing print and a sticker that is not on its sheet.</summary>
public sealed class DamagedModelPage : GalleryPage, IContentChecker
{
    private const string Coin = """
        <Brick uuid="coin" designID="230203;1" decorationBriefId="81101;1">
        <Part uuid="coin-part" designID="230203;1" materials="297:WarmMetal" decoration="crown:Top">
        <Bone uuid="coin-bone" position="4.8,0,0"/></Part></Brick>
        """;

    private readonly List<string> problems = [];

    public override string Title => "A set of which not everything has come";
    public override double BestAfter => 1;

    public override void Build(SceneObject root)
    {
        problems.Clear();
        // Both hooks are static and must point here before ShowRest starts the build, or its
        // messages would not reach this page.
        ScenePartGeometry.ContentChecker = StickerDraft.ContentChecker = this;
        // Replace leaves the text as it is when it does not find what it looks for, so these
        // strings must match the model file exactly. The last one puts the coin in front of the
        // closing tag.
        var text = File.ReadAllText(ModelStage.FileOf("81201"))
            .Replace("81201_2:Front", "81201_9:Front", StringComparison.Ordinal)
            .Replace("\"190201;1\"", "\"999999;1\"", StringComparison.Ordinal)
            .Replace("</Bricks>", Coin + "</Bricks>", StringComparison.Ordinal);
        var file = Path.Combine(Folders.User, "damaged.xml");
        File.WriteAllText(file, text);

        var stage = new ModelStage(root);
        stage.ShowRest("81201", file, missing =>
        {
            var card = root.Put<Shape>("Problems", shape => (shape.Corners, shape.Shadow) = (16, 4)).Object;
            card.Rect.Pin(new(0, 1), new(20, -20), new(400, 300));
            card.Add<Column>(column => (column.Padding, column.Spacing, column.StretchesWidth) = (16, 8, true));
            card.Add<FitContent>(fit => fit.Height = Fit.Preferred);
            // Read inside the callback, because problems fills up during the build. Distinct lists
            // a message once, even if several bricks report it.
            foreach (var problem in missing.Select(asset => asset + " is missing").Concat(problems).Distinct())
                card.PutLabel("Problem", problem, 16);
        });
    }

    void IContentChecker.RecordError(ContentErrorType errorType, string errorMessage) => problems.Add(errorMessage);
}
