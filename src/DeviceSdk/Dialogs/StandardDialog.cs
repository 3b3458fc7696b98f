using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace DeviceSdk.Dialogs;

public abstract class BaseDialog : Component
{
    public event Action? OnDialogClosed;

    /// <summary>Keeps touches off everything outside the dialog; null if nothing does.</summary>
    public InputBlocker? InputBlocker { get; internal set; }

    public void Close()
    {
        DialogController.Instance.CloseDialog(this);
        OnDialogClosed?.Invoke();
    }
}

/// <summary>A title, a text and one or two buttons.</summary>
[Template]
public sealed class StandardDialog : BaseDialog
{
    private static readonly Color grey = Color.Hex("676767"), blue = Color.Hex("45A7DE");

    private Label titleText = null!, bodyText = null!, optionOneBtnText = null!, optionTwoBtnText = null!;

    public Action? OnCloseClicked { get; set; }
    public Action? OnCancelClicked { get; set; }

    public Label TitleText => titleText;
    public Label BodyText => bodyText;
    public Label OptionOneBtnText => optionOneBtnText;
    public Label OptionTwoBtnText => optionTwoBtnText;

    /// <summary>Without a text for it there is no second button.</summary>
    public void SetText(string titleText, string bodyText, string optionOneBtnText, string? optionTwoBtnText)
    {
        TitleText.Text = titleText;
        BodyText.Text = bodyText;
        OptionOneBtnText.Text = optionOneBtnText;
        OptionTwoBtnText.Text = optionTwoBtnText ?? "";
        if (optionTwoBtnText is null) OptionTwoBtnText.Object.Parent!.Active = false;
    }

    public void OnClickedClose()
    {
        Close();
        OnCloseClicked?.Invoke();
    }

    public void OnClickedCancel()
    {
        Close();
        OnCancelClicked?.Invoke();
    }

    protected override void Created()
    {
        (TitleText.Tint, BodyText.Tint) = (grey, grey);
        (OptionOneBtnText.Tint, OptionTwoBtnText.Tint) = (blue, blue);
    }

    private static StandardDialog Make()
    {
        var made = SceneObject.NewUi("StandardDialog");
        made.Rect.Fill();
        made.Add<Column>(column => (column.Padding, column.Spacing, column.StretchesWidth) = (24, 16, true));
        var title = made.PutLabel("Title", "", 28, 700);
        var body = made.PutLabel("Body", "", 22);
        (title.Align, body.Align, body.Stand) = (TextAlign.Centre, TextAlign.Centre, TextStand.Middle);
        body.Object.Add<SizeHints>(hints => hints.FlexibleHeight = 1);
        var buttons = made.Put<Row>("Buttons", row => (row.Spacing, row.StretchesWidth) = (16, true)).Object;
        var (one, two) = (Option("One"), Option("Two"));
        var dialog = made.Add<StandardDialog>(dialog =>
        {
            dialog.titleText = title;
            dialog.bodyText = body;
            dialog.optionOneBtnText = one;
            dialog.optionTwoBtnText = two;
        });
        one.Object.Parent!.Get<Button>()!.TemplateClick = dialog.OnClickedClose;
        two.Object.Parent!.Get<Button>()!.TemplateClick = dialog.OnClickedCancel;
        return dialog;

        Label Option(string name)
        {
            var face = buttons.Put<Shape>(name, shape => (shape.Corners, shape.Tint) = (20, Look.Now.Night)).Object;
            face.Add<SizeHints>(hints => hints.Height = Button.Height);
            face.Add<Button>();
            var text = face.PutLabel("Text", "", 22, 700);
            (text.Align, text.Stand, text.Wraps) = (TextAlign.Centre, TextStand.Capitals, false);
            text.Rect.Fill();
            return text;
        }
    }
}
