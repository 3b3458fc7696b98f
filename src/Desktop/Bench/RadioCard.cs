using Engine.Controls;
using Engine.Objects;
using Radio;

namespace Desktop.Bench;

/// <summary>What there is to know of the computer's own Bluetooth; without any there is no card.</summary>
internal sealed class RadioCard : Component
{
    private SystemRadio radio = null!;
    private Label says = null!;
    private Button switchOn = null!;

    /// <summary>Whether the computer has refused to switch Bluetooth on; the user can free it and try again.</summary>
    private bool isLocked;

    public static RadioCard Put(SceneObject parent, SystemRadio radio) => Lifecycle.Build(() =>
    {
        var card = parent.PutCard("Radio", height: 52).Object.Add<RadioCard>();
        card.radio = radio;
        card.Build();
        return card;
    });

    protected override void Destroyed() => radio.StatusChanged -= ShowStatus;

    private void Build()
    {
        says = Object.PutText("").At(12, 14, 270, 24);
        switchOn = Object.PutSmallButton("Switch on").At(292, 8, 88, 36);
        switchOn.Clicked += SwitchOn;
        radio.StatusChanged += ShowStatus;
        Refresh();
    }

    private async void SwitchOn()
    {
        isLocked = !await radio.SwitchOn();
        if (!IsGone) Refresh();
    }

    private void ShowStatus()
    {
        isLocked = false;
        Refresh();
    }

    private void Refresh()
    {
        Object.Active = radio.Status != RadioStatus.Absent;
        switchOn.Object.Active = radio.Status == RadioStatus.Off;
        says.Text = (radio.Status switch
        {
            RadioStatus.On => "Real toys are heard, too.",
            RadioStatus.Refused => "The computer keeps its Bluetooth from this program.",
            _ => isLocked ? "The computer's Bluetooth is locked by a switch or a key." : "The computer's Bluetooth is off.",
        }).Local();
    }
}
