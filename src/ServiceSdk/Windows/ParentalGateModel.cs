using Engine.Maths;

namespace ServiceSdk.Windows;

public enum QuestionType { Multiplication = 0, Division = 1 }

/// <summary>How a question for a grown-up has ended.</summary>
public enum Result { IsParent = 0, IsChild = 1, UserCancelled = 2 }

/// <summary>A sum that small children cannot do yet.</summary>
internal readonly record struct ParentalGateModel(QuestionType QuestionType, int LeftHandSide, int RightHandSide)
{
    /// <summary>Both numbers of a product are smaller than this.</summary>
    private const int OperandLimit = 10;

    public string Sign => QuestionType == QuestionType.Multiplication ? "x" : "/";
    public int Answer => QuestionType == QuestionType.Multiplication ? LeftHandSide * RightHandSide : LeftHandSide / RightHandSide;

    public static ParentalGateModel New()
    {
        var (a, b) = (1 + Chance.Below(OperandLimit - 1), 1 + Chance.Below(OperandLimit - 1));
        return Chance.Below(2) == 0 ? new(QuestionType.Multiplication, a, b) : new(QuestionType.Division, a * b, b);
    }

    public override string ToString() => $"{LeftHandSide} {Sign} {RightHandSide} =";
}
