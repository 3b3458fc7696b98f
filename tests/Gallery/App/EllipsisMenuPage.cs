using App.UI.EllipsisMenu;
using App.Utility.Texts;
using Engine.Content;
using Engine.Controls;
using Engine.Objects;
using Engine.Pictures;
using ServiceSdk.Localization;
using static App.UI.EllipsisMenu.Menu;

namespace Gallery.App;

public sealed class EllipsisMenuPage : LocalizedPage
{
    private Menu menu = null!;

    public override string Title => "A menu behind three dots";

    protected override IEnumerable<PageState> OwnStates =>
        [new("Open", () => menu.Open(instant: false)), new("Close", () => menu.Close(instant: false)), new("All hidden", menu.ClearMenu),
            new("Items", menu.SpawnDemoItems)];

    protected override void BuildContent(SceneObject root)
    {
        root.Add<Picture>(picture => picture.Sprite = Packaged.Load<Sprite>("pictures/meadow"));
        menu = Templates.Copy<Menu>(root);
        menu.DemoMenu =
        [
            new(new(Preset("exclamation", "MOSK_UI/Appeal")), new(Preset("people", "MOSK_UI/Customer Service"), ButtonState.Disabled),
                new(Preset("star", "MOSK_UI/Done"), ButtonState.Hidden)),
            new(new MenuItemDemo(Preset("delete", "MOSK_UI/Delete Creation", PresetColor.Red))),
        ];
        menu.SpawnDemoItems();
        menu.Object.Add<Rebuilder>();
    }

    private static MenuItemPreset Preset(string icon, string term, PresetColor color = PresetColor.Black) =>
        new(Packaged.Load<Sprite>("icons/" + icon), term, color);

    /// <summary>Rebuilds the menu when the items' texts have changed, as a screen does.</summary>
    private sealed class Rebuilder : Component
    {
        protected override void Created() => LocalizationManagerFacade.OnLanguageChangedEvent += Rebuild;
        protected override void Destroyed() => LocalizationManagerFacade.OnLanguageChangedEvent -= Rebuild;
        private void Rebuild(Locale locale) => Get<Menu>()!.SpawnDemoItems();
    }
}
