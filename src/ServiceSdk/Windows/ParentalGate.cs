/*
 * Shows a random sum with one box per digit of its answer and tells the waiting caller how it
 * ended. UIManager calls Ask, which stores the callback, and then shows the window; opening it
 * leads to NewProblem. Keys go to Type, and once the last box is filled ShowRight closes the
 * window through the manager, while ShowWrong ends in another NewProblem. Closing hands over
 * whatever result holds at that moment.
 */
using System.Numerics;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;

namespace ServiceSdk.Windows;

/// <summary>Asks for a sum that small children cannot do. There is only one such window; its answer goes to the latest caller.</summary>
public sealed class ParentalGate : SdkWindow
{
    private const double RightAnimation = 1.38, WrongPause = 1.5, WrongAnimation = 1.38;
    private static readonly ButtonLook keyLook = new(Look.Now.Choice, Look.Now.WhiteLip, Look.Now.AccentLip);

    private readonly List<Shape> boxes = [];
    private Label title = null!, body = null!, sum = null!;
    private SceneObject problemRow = null!;
    private UiGroup keypad = null!;
    private Action<Result>? resultCallback;
    /// <summary>
    /// UserCancelled while a sum is open, IsChild from a wrong answer until the next sum, IsParent
    /// after a right one. It is set before the animations start, so closing during them reports it
    /// too.
    /// </summary>
    private Result result;
    private string typed = "";
    private Tween? motion;

    internal ParentalGateModel Problem { get; private set; }

    /// <summary>Takes over the window. The callback of an earlier question is called with its present result.</summary>
    internal void Ask(Action<Result> callback)
    {
        Answer();
        resultCallback = callback;
        // The manager only shows a gate that is already in its stack, without opening it again, so
        // a visible one gets its new sum here. Otherwise the new caller could receive the earlier
        // caller's result.
        if (Object.Active) Opened();
    }

    protected override void Build()
    {
        var keySize = Choose(new Vector2(88, 62), new Vector2(72, 56));
        PutFigure("lirra", Choose(760, 560));
        var halves = Card.Put<Row>("Halves", row => (row.Spacing, row.Align) = (Choose(40, 16), Align.Middle)).Object;

        var question = halves.Put<Column>("Question", column =>
        {
            column.Spacing = Choose(16, 8);
            column.StretchesWidth = true;
            column.Align = Align.Middle;
        }).Object;
        question.Add<SizeHints>(hints => (hints.Width, hints.FlexibleWidth) = (0, 1));
        title = question.PutLabel("Title", "", Choose(28, 22), 700);
        body = question.PutLabel("Body", "", Choose(20, 16));
        title.Align = body.Align = TextAlign.Centre;
        problemRow = question.Put<Row>("Problem", row =>
        {
            row.Spacing = 12;
            row.Align = Align.Middle;
            row.Padding = new(0, Choose(16, 4), 0, 0);
        }).Object;
        sum = problemRow.PutLabel("Sum", "", Choose(44, 32), 700);
        (sum.Tint, sum.Wraps) = (Look.Now.AccentLip, false);

        var keys = halves.Put<Grid>("Keypad", grid =>
        {
            grid.Cell = keySize;
            grid.Spacing = new(Choose(12, 8), Choose(16, 14));
            grid.Columns = 3;
        }).Object;
        keypad = keys.Add<UiGroup>();
        foreach (var digit in "1234567890")
        {
            // Nine digits fill three rows of three; the empty cell moves 0 from the first column
            // to the middle one.
            if (digit == '0') keys.Put<SizeHints>("Gap");
            var key = keys.PutButton($"Key{digit}", $"{digit}", keyLook);
            key.Content!.Get<Row>()!.Padding = 0;
            key.Clicked += () => Type(digit);
        }

        PutBackButton(LineIcon.Back);
    }

    protected override void ShowTexts() => (title.Text, body.Text) = (Text("ParentalGate/Title"), Text("ParentalGate/Body"));

    protected override void Opened()
    {
        // A sequence still running would later close the window or replace the new sum.
        motion?.Kill();
        NewProblem();
    }

    protected override void Closed()
    {
        motion?.Kill();
        Answer();
    }

    private void Answer()
    {
        var callback = resultCallback;
        // Cleared before the call, so that a callback is answered once and may itself call Ask
        // without its new callback being lost.
        resultCallback = null;
        callback?.Invoke(result);
    }

    private void NewProblem()
    {
        Problem = ParentalGateModel.New();
        result = Result.UserCancelled;
        typed = "";
        sum.Text = Problem.ToString();
        foreach (var box in boxes) box.Object.Destroy();
        boxes.Clear();
        // Factors run from 1 to 9, so answers lie between 1 and 81: 7 x 8 gives two boxes, 12 / 4
        // gives one.
        for (var i = 0; i < $"{Problem.Answer}".Length; i++) boxes.Add(PutBox());
        keypad.Usable = BackButton!.Usable = true;
    }

    private Shape PutBox()
    {
        var box = problemRow.Put<Shape>("Digit", shape => (shape.Corners, shape.Tint) = (16, Look.Now.Inset));
        box.Object.Add<SizeHints>(hints => (hints.Width, hints.MinWidth, hints.Height) = (Choose(52, 40), Choose(52, 40), Choose(64, 48)));
        var digit = box.Object.PutLabel("Text", "", Choose(40, 30), 700);
        (digit.Align, digit.Stand, digit.Tint) = (TextAlign.Centre, TextStand.Capitals, Look.Now.AccentLip);
        digit.Rect.Fill();
        return box;
    }

    private void Type(char digit)
    {
        // The count of digits typed so far is the index of the next free box. It stays in range
        // because the keypad is switched off with the last box, until NewProblem empties typed.
        boxes[typed.Length].Object.FindBelow<Label>()!.Text = $"{digit}";
        typed += digit;
        if (typed.Length < boxes.Count) return;
        keypad.Usable = false;
        if (typed == $"{Problem.Answer}") ShowRight();
        else ShowWrong();
    }

    private void ShowRight()
    {
        result = Result.IsParent;
        BackButton!.Usable = false;
        Colour(Look.Now.Good);
        motion = new Sequence()
            .Append(Tween.Over(0.4, part => Stretch(1 + 0.25f * MathF.Sin(part * MathF.PI))))
            .AppendInterval(RightAnimation - 0.4)
            .AppendCall(() => Manager.Close(this)).On(this);
    }

    private void ShowWrong()
    {
        result = Result.IsChild;
        // A pause of 1.5 seconds, 0.5 of shaking and 0.88 of rest: the next sum comes after 2.88
        // seconds. The shake makes three full swings that fade to 0, so the digits end where they
        // began.
        motion = new Sequence()
            .AppendInterval(WrongPause)
            .AppendCall(() => Colour(Look.Now.Danger))
            .Append(Tween.Over(0.5, part => Push(MathF.Sin(part * MathF.PI * 6) * 14 * (1 - part))).With(Ease.Linear))
            .AppendInterval(WrongAnimation - 0.5)
            .AppendCall(NewProblem).On(this);
    }

    private void Colour(Color color)
    {
        foreach (var box in boxes)
        {
            box.Tint = color;
            box.Object.FindBelow<Label>()!.Tint = Color.White;
        }
    }

    private void Stretch(float scale)
    {
        foreach (var box in boxes) box.Rect.LocalScale = new(scale, scale, 1);
    }

    private void Push(float by)
    {
        // Moves only the digit, since the row places the boxes themselves. The name has to match
        // the one given in PutBox.
        foreach (var box in boxes) box.Object.Child("Text")!.Rect.Position2 = new(by, 0);
    }
}
