using Engine.Controls;
using Engine.Maths;
using Engine.Objects;

namespace Gallery.ServiceSdk;

public sealed class ParentalGatePage : SdkPage
{
    public override string Title => "The sum that keeps small children out";

    protected override IEnumerable<PageState> OwnStates =>
        [new("Open", Open), new("Right", () => Answer(0)), new("Wrong", () => Answer(1))];

    protected override void Open()
    {
        Chance.Seed(4);
        Windows.ShowParentalGateModern(static _ => { }, closeCurrent: false, hideCurrent: true);
    }

    private static void Answer(int error)
    {
        var words = Scenes.FindObject("Sum")!.Get<Label>()!.Text.Split(' ');
        var (a, b) = (int.Parse(words[0]), int.Parse(words[2]));
        foreach (var digit in $"{(words[1] == "x" ? a * b : a / b) + error}") Press($"Key{digit}");
    }
}
