using App.Data.UserData;
using Engine.Objects;

namespace App.UI.Popups.Content;

/// <summary>
/// A check box for not showing a help automatically again. Its value is stored as soon as it is shown, not only when it changes.
/// </summary>
public sealed class DoNotShowAgainView : Component
{
    private PopupCheckBox box = null!;
    private PopupDoNotShowAgainData data = null!;

    public static DoNotShowAgainView Put(SceneObject parent) => Lifecycle.Build(() =>
    {
        var box = PopupCheckBox.Put(parent, "DoNotShowAgain", "MOSK_BI/Do not show again");
        box.Show(isTicked: true);
        var view = box.Row.Add<DoNotShowAgainView>();
        view.box = box;
        return view;
    });

    public void Setup(PopupDoNotShowAgainData data)
    {
        this.data = data;
        box.Button.Clicked += CheckmarkClicked;
        Store();
    }

    public void CheckmarkClicked()
    {
        data.ToggleDoNotShow();
        Store();
    }

    private void Store()
    {
        box.Show(data.DoNotShow);
        YesNoUserSettings.ShowQrHelpAutomatically.Set(!data.DoNotShow);
    }
}
