using App.Play.Recap;
using App.Utility;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;

namespace Gallery.App;

public sealed class ReviewPage : LocalizedPage
{
    public override string Title => "The store asks for a review";
    public override double BestAfter => 1;

    protected override IEnumerable<PageState> OwnStates => [new("Ask", Ask)];

    protected override void BuildContent(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        Ask();
    }

    private static void Ask() => new GooglePlayReviewPromptRequester(new DeviceReviewManager()).RequestReviewPrompt().Unawaited();
}
