using Engine.Controls;

namespace ServiceSdk.Windows;

/// <summary>Says why the app cannot be used now. The user cannot close it.</summary>
internal sealed class Alert : SdkWindow
{
    private Label title = null!, message = null!;

    public void Say(string title, string message) => (this.title.Text, this.message.Text) = (title, message);

    protected override void Build()
    {
        PutFigure("varno", Choose(560, 460));
        title = Card.PutLabel("Title", "", Choose(28, 24), 700);
        message = Card.PutLabel("Message", "", Choose(20, 18));
        title.Align = message.Align = TextAlign.Centre;
    }

    protected override void ShowTexts() { }
}
