using Engine;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using ServiceSdk.Settings;
using ServiceSdk.Windows;

namespace Gallery.ServiceSdk;

/// <summary>A page with one of the account service's windows.</summary>
public abstract class SdkPage : LocalizedPage
{
    protected UIManager Windows { get; private set; } = null!;

    protected override void BuildContent(SceneObject root)
    {
        var meadow = root.Put<Picture>("Meadow", picture => picture.Sprite = Packaged.Load<Sprite>("pictures/meadow"));
        meadow.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, 1.6f));
        Windows = Templates.Copy<UIManager>();
        Windows.Initialize(Texts, new SettingsStorage());
        root.Add<Closer>().Windows = Windows;
        Open();
    }

    protected abstract void Open();

    /// <summary>Closes the window when the page is left, because windows outlive scenes.</summary>
    private sealed class Closer : Component
    {
        public UIManager Windows { get; set; } = null!;

        protected override void Destroyed()
        {
            if (Windows.Exists()) Windows.Object.DestroyNow();
        }
    }

    /// <summary>Clicks the button with this name.</summary>
    protected static void Press(string name) => Scenes.FindObject(name)?.Get<Button>()?.Click();
}
