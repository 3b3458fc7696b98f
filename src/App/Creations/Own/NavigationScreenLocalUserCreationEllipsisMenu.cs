using App.Creations.Sharing;
using App.UI.EllipsisMenu;
using Engine.Content;
using Engine.Objects;
using Engine.Pictures;
using static App.UI.EllipsisMenu.Menu;

namespace App.Creations.Own;

/// <summary>Further actions for one of the child's own creations. The menu is rebuilt only if they change, as it may be open.</summary>
public sealed class NavigationScreenLocalUserCreationEllipsisMenu : Component
{
    private readonly record struct EllipsisMenuButtonStates(ButtonState Appeal, ButtonState CustomerService);

    private EllipsisMenuButtonStates? buttonStates;
    private Action appeal = null!, openCustomerService = null!, delete = null!;

    [field: Designed] public Menu Menu { get; set; } = null!;

    public void SetActions(Action appeal, Action openCustomerService, Action delete)
    {
        this.appeal = appeal;
        this.openCustomerService = openCustomerService;
        this.delete = delete;
    }

    /// <summary>Closes the menu and updates its language.</summary>
    public void Prepare()
    {
        Menu.Prepare();
        if (buttonStates is { } states) RebuildEllipsisMenu(states);
    }

    public void Show(ModerationStatus status)
    {
        EllipsisMenuButtonStates states = status switch
        {
            { State: not SharingState.ShareRejected } => new(ButtonState.Hidden, ButtonState.Hidden),
            { IsAppealed: false } => new(ButtonState.Enabled, ButtonState.Hidden),
            _ => new(ButtonState.Disabled, ButtonState.Enabled),
        };
        if (states == buttonStates) return;
        buttonStates = states;
        RebuildEllipsisMenu(states);
    }

    private void RebuildEllipsisMenu(EllipsisMenuButtonStates states)
    {
        Menu.ClearMenu();
        Menu.AddButton(Preset("speech", "MOSK_UI/Appeal"), appeal, states.Appeal);
        Menu.AddButton(Preset("people", "MOSK_UI/Customer Service"), openCustomerService, states.CustomerService);
        Menu.EndGroup();
        Menu.AddButton(Preset("delete", "MOSK_UI/Delete Creation", PresetColor.Red), delete, ButtonState.Enabled);
    }

    private static MenuItemPreset Preset(string icon, string term, PresetColor color = PresetColor.Black) =>
        new(Packaged.Load<Sprite>("icons/" + icon), term, color);
}
