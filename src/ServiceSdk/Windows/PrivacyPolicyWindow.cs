/*
 * Shows the policy text in a scrolling card and lets a caller await its closing. The window is
 * reused: Opened makes a fresh task and Closed completes it, so Reading has to be fetched after
 * the window was opened, as UIManager does.
 */
using System.Numerics;
using Engine.Controls;
using Engine.Maths;

namespace ServiceSdk.Windows;

/// <summary>The privacy policy, to be read and closed.</summary>
internal sealed class PrivacyPolicyWindow : SdkWindow
{
    private Label title = null!, body = null!;
    private ScrollView room = null!;
    private TaskCompletionSource done = new();

    /// <summary>Completes when the window is closed.</summary>
    public Task Reading => done.Task;

    protected override void Build()
    {
        Card.Rect.SetWidth(Choose(880, 660));
        title = Card.PutLabel("Title", "", Choose(28, 22), 700);
        title.Align = TextAlign.Centre;
        room = Card.PutScrollView("Room");
        room.Object.Add<ScrollRoom>(size => (size.View, size.Most) = (room, Choose(520, 250)));
        ScrollHint.Put(room, Color.White);
        body = room.Content!.PutLabel("Body", "", Choose(20, 16));
        PutBackButton(LineIcon.Cross);
    }

    protected override void ShowTexts() => (title.Text, body.Markup) = (Text("PrivacyPolicy/Title"), Text("PrivacyPolicy/Body"));

    protected override void Opened()
    {
        // A completed source cannot be reset; with the old one, a second reading would count as
        // finished at once.
        done = new();
        room.Position = Vector2.UnitY;
    }

    protected override void Closed() => done.TrySetResult();
}
