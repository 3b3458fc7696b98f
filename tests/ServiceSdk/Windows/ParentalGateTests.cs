using Engine.Maths;
using Engine.Objects;
using Engine.Time;
using ServiceSdk.Windows;

namespace ServiceSdk.Tests.Windows;

public sealed class ParentalGateTests : WindowTestBase
{
    private readonly List<Result> answers = [];

    [Fact]
    public void Only_the_right_answer_lets_through()
    {
        Ask();
        Press("Back");
        Assert.Equal([Result.UserCancelled], answers);

        Ask();
        Type(Answer() + 1); // the highest possible answer is 81, so adding one never adds a digit unless the answer is 9
        HandClock.Advance(1.5 + 1.38 + 0.1);
        Assert.True(Button("Key1").IsUsable);
        Type(Answer());
        HandClock.Advance(1.3);
        Assert.False(Button("Back").IsUsable);
        Assert.Single(answers);
        HandClock.Advance(0.2);
        Assert.Equal([Result.UserCancelled, Result.IsParent], answers);
        Assert.False(IsOpen(nameof(ParentalGate)));

        Ask();
        Type(Answer() + 1);
        Press("Back");
        Assert.Equal(Result.IsChild, answers[^1]);
    }

    [Fact]
    public void A_replaced_gate_is_cancelled_and_the_next_one_shows_a_new_sum()
    {
        var first = new List<Result>();
        Windows.ShowParentalGateModern(first.Add, closeCurrent: true, hideCurrent: true);
        Ask();
        Assert.Equal([Result.UserCancelled], first);
        Assert.Empty(answers);
        Type(Answer());
        HandClock.Advance(1.5);
        Assert.Equal([Result.IsParent], answers);
        Assert.Single(first);
    }

    [Fact]
    public void Every_sum_can_be_done()
    {
        Chance.Seed(1);
        var sums = Enumerable.Range(0, 2000).Select(_ => ParentalGateModel.New()).ToList();
        Assert.All(sums, static sum =>
        {
            Assert.InRange(sum.Answer, 1, 81);
            Assert.Equal(sum.QuestionType == QuestionType.Division ? sum.Answer * sum.RightHandSide : sum.LeftHandSide, sum.LeftHandSide);
        });
        Assert.Contains("42 / 6 =", sums.Select(static sum => sum.ToString()));
        Assert.Contains("9 x 9 =", sums.Select(static sum => sum.ToString()));
    }

    private void Ask()
    {
        Chance.Seed(4); // with this seed, answers keep their number of digits when one is added
        Windows.ShowParentalGateModern(answers.Add, closeCurrent: true, hideCurrent: true);
    }

    private static int Answer() => Scenes.FindAny<ParentalGate>()!.Problem.Answer;

    private static void Type(int number)
    {
        foreach (var digit in $"{number}") Press($"Key{digit}");
    }
}
