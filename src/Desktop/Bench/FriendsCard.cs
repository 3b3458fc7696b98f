using Engine.Controls;
using Engine.Objects;
using FigureSimulator;
using FigureSimulator.Figures;

namespace Desktop.Bench;

/// <summary>Chooses each figure's friend: none, another figure on the bench, or one that is elsewhere.</summary>
internal sealed class FriendsCard : Component
{
    private const float LineHeight = 42;

    private Companions companions = null!;
    private Figure[] figures = [];
    private DropDown[] choices = [];

    public static void Put(SceneObject parent, ToyBox box) => Lifecycle.Build(() =>
    {
        Figure[] figures = [.. box.Toys.OfType<Figure>()];
        var card = parent.PutCard("Friends", 50 + LineHeight * figures.Length).Object.Add<FriendsCard>();
        card.companions = box.Companions;
        card.figures = figures;
        card.Build();
        return card;
    });

    protected override void Late()
    {
        for (var i = 0; i < figures.Length; i++) choices[i].SetSilently(ChoiceOf(figures[i]));
    }

    private void Build()
    {
        Object.PutText("Friends", weight: 700, size: 18).At(12, 14, 160, 24);
        choices = [.. figures.Select(PutChoice)];
    }

    private DropDown PutChoice(Figure figure, int line)
    {
        var top = 46 + LineHeight * line;
        Object.PutText(ToyCard.NameOf(figure)).At(12, top + 8, 130, 20);
        var choice = Object.PutSmallDropDown("Friend of " + figure.Id,
            ["No friend", .. OthersThan(figure).Select(ToyCard.NameOf), "A friend elsewhere"]).At(148, top, 232, 36);
        choice.Changed += index => Choose(figure, index);
        return choice;
    }

    private Figure[] OthersThan(Figure figure) => [.. figures.Where(other => other != figure)];

    private int ChoiceOf(Figure figure) =>
        companions.FriendOf(figure) is { } friend ? 1 + Array.IndexOf(OthersThan(figure), friend) : figure.HasFriend ? figures.Length : 0;

    private void Choose(Figure figure, int index)
    {
        if (index == 0) companions.Part(figure);
        else if (index < figures.Length) companions.Befriend(figure, OthersThan(figure)[index - 1]);
        else companions.BefriendAbsent(figure);
    }
}
