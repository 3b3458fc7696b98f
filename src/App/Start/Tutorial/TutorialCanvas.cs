using System.Numerics;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace App.Start.Tutorial;

/// <summary>
/// Elements that tutorial steps can show over the app's screens: a speech bubble, a lock for all but one area, and an
/// invisible button for taps anywhere.
/// </summary>
[Template]
public sealed class TutorialCanvas : Component
{
    /// <summary>The identifier of the step that showed the current bubble.</summary>
    private string bubbleControllerId = "";

    [field: Designed] public TutorialSpeechBubble SpeechBubble { get; set; } = null!;
    [field: Designed] public TutorialBlocker Blocker { get; set; } = null!;

    /// <summary>Covers the whole screen and publishes each tap as <see cref="NavigationEventBus.OnFullscreenInput"/>.</summary>
    [field: Designed] public Button FullscreenInput { get; set; } = null!;

    public void DisplaySpeechBubble(SpeechBubbleData data, string controllerId)
    {
        bubbleControllerId = controllerId;
        SpeechBubble.Configure(data);
    }

    /// <summary>Hides the bubble unless another step has shown it.</summary>
    public void HideSpeechBubble(string controllerId)
    {
        if (controllerId == bubbleControllerId) SpeechBubble.Hide();
    }

    /// <inheritdoc cref="TutorialBlocker.Lock"/>
    public void LockScreen(TutorialAnchor anchor, Vector2 position, Vector2 size, float? radius = null) =>
        Blocker.Lock(anchor, position, size, radius);
    public void UnlockScreen() => Blocker.Unlock();

    public void EnableFullscreenInput() => FullscreenInput.Object.Active = true;
    public void DisableFullscreenInput() => FullscreenInput.Object.Active = false;

    public void Reset()
    {
        SpeechBubble.Hide();
        UnlockScreen();
        DisableFullscreenInput();
    }

    protected override void Created() => FullscreenInput.Clicked += NavigationEventBus.OnFullscreenInput.Publish;

    private static TutorialCanvas Make()
    {
        var canvas = Canvas.New("Tutorial", order: 1).Object;
        canvas.Add<CanvasScale>();
        var input = canvas.Put<Shape>("FullscreenInput", ground => ground.Tint = ColorLibrary.Transparent).Object;
        input.Rect.Fill();
        input.Active = false;
        var blocker = TutorialBlocker.Put(canvas);
        var bubble = TutorialSpeechBubble.Put(canvas);
        return canvas.Add<TutorialCanvas>(tutorial =>
        {
            tutorial.SpeechBubble = bubble;
            tutorial.Blocker = blocker;
            tutorial.FullscreenInput = input.Add<Button>();
        });
    }
}
