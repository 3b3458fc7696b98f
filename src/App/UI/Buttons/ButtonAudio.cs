using App.Audio;
using Engine.Controls;
using Engine.Objects;

namespace App.UI.Buttons;

/// <summary>Plays a sound when the button or switch beside it is used.</summary>
public sealed class ButtonAudio : Component
{
    public enum AudioType
    {
        Generic = 0,
        BackButton = 1,
        TovanButton = 2,
        ViewScoreButton = 3,
        StartPortalPressed = 4,
        TogglePressed = 5,
        NavigationButton = 6,
        ConnectButton = 7,
        VessaroButton = 8,
        InputFieldPressed = 9,
        ConfirmButton = 10,
        DismissButton = 11,
        ZorvButton = 12,
        CameraButton = 13,
        StartAppButton = 14,
        StartGameModeButton = 15,
    }

    [field: Designed] public AudioType Type { get; set; }

    protected override void Created()
    {
        if (Get<Toggle>() is { } toggle) toggle.Changed += _ => Play();
        else Get<Button>()!.Clicking += Play;
    }

    private void Play()
    {
        switch (Type)
        {
            case AudioType.Generic: FeedbackEventBus.ButtonPressed.Publish(); return;
            case AudioType.BackButton: FeedbackEventBus.BackButtonPressed.Publish(); return;
            case AudioType.CameraButton: FeedbackEventBus.CameraButtonPressed.Publish(); return;
        }
        var heard = Type switch
        {
            AudioType.TovanButton => FeedbackEventBus.TovanButtonPressed,
            AudioType.ViewScoreButton => FeedbackEventBus.ViewScoreButtonPressed,
            AudioType.StartPortalPressed => FeedbackEventBus.StartPortalPressed,
            AudioType.TogglePressed => FeedbackEventBus.TogglePressed,
            AudioType.NavigationButton => FeedbackEventBus.NavigationButtonPressed,
            AudioType.ConnectButton => FeedbackEventBus.ConnectButtonPressed,
            AudioType.VessaroButton => FeedbackEventBus.VessaroButtonPressed,
            AudioType.InputFieldPressed => FeedbackEventBus.InputFieldPressed,
            AudioType.ConfirmButton => FeedbackEventBus.ConfirmButtonPressed,
            AudioType.DismissButton => FeedbackEventBus.DismissButtonPressed,
            AudioType.ZorvButton => FeedbackEventBus.ZorvButtonPressed,
            AudioType.StartAppButton => FeedbackEventBus.StartAppButtonPressed,
            AudioType.StartGameModeButton => FeedbackEventBus.StartGameModeVumbleButtonPressed,
            _ => throw new ArgumentOutOfRangeException(nameof(Type), Type, null),
        };
        heard.Publish(Rect.PointToWorld(new((Rect.Min + Rect.Max) / 2, 0)));
    }
}
