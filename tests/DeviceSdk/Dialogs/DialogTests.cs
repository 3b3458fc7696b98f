using DeviceSdk.Dialogs;
using Engine;
using Engine.Controls;
using Engine.Layout;
using Engine.Time;

namespace DeviceSdk.Tests.Dialogs;

public sealed class DialogTests : DeviceTestBase
{
    public DialogTests() => Canvas.New("AudioRecorderCanvas");

    [Fact]
    public void A_dialog_closes_by_its_buttons_and_leaves_the_one_below()
    {
        var calls = new List<string>();
        var dialogs = DialogController.Instance;
        var first = dialogs.DisplayCancelOptionDialog("Wait", "Please wait", inputBlockingOutsideDialog: false,
            () => calls.Add("cancelled"));
        var below = dialogs.CurrentPanel;
        Assert.Equal("Cancel", first.OptionOneBtnText.Text);
        Assert.False(first.OptionTwoBtnText.Object.ActiveInScene);

        var second = dialogs.DisplayYesNoOptionDialog("Really?", "All of it?", () => calls.Add("yes"), () => calls.Add("no"));
        second.OnDialogClosed += () => calls.Add("closed");
        Assert.Equal(("Yes", "No"), (second.OptionOneBtnText.Text, second.OptionTwoBtnText.Text));
        second.OptionTwoBtnText.Object.Parent!.Get<Button>()!.Click();
        Assert.Equal(["closed", "no"], calls);
        Assert.Same(below, dialogs.CurrentPanel);
        var blocker = second.InputBlocker;
        HandClock.Advance(2 * HandClock.FrameTime);
        Assert.False(blocker.Exists());

        dialogs.CloseAllDialogs();
        Assert.Null(dialogs.CurrentPanel);
    }

    [Fact]
    public void A_blocker_takes_no_click_in_its_first_frames()
    {
        var clicks = 0;
        var dialogs = DialogController.Instance;
        var dialog = dialogs.GetStandardDialog("a", "b", "c", null);
        Engine.Input.ITakesClicks blocker = dialogs.OnClickedInputBlocker(dialog.Object, dialog, () => clicks++);
        blocker.Clicked(null!);
        HandClock.Advance(HandClock.FrameTime);
        blocker.Clicked(null!);
        Assert.Equal(0, clicks);
        HandClock.Advance(HandClock.FrameTime);
        blocker.Clicked(null!);
        Assert.Equal(1, clicks);
        Assert.Null(dialogs.CurrentPanel);
    }
}
