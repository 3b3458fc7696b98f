using System.Numerics;
using Engine;
using Engine.Layout;
using Engine.Objects;

namespace DeviceSdk.Dialogs;

/// <summary>Stacks modal dialogs on the scene's dialog canvas. It lives as long as the scene, and is made anew in the next.</summary>
public sealed class DialogController : Component
{
    private const string CanvasName = "AudioRecorderCanvas";
    private static DialogController? instance;

    static DialogController() => StaticState.Cleared += static () => instance = null;

    private readonly List<DialogPanel> activeDialogs = []; // the newest is the last
    private Canvas canvas = null!;

    public static DialogController Instance => instance.Exists() ? instance : instance = Build();

    public Vector2 StandardDialogDimensions { get; private set; }

    public DialogPanel? CurrentPanel => activeDialogs.Count > 0 ? activeDialogs[^1] : null;

    public void EnableDialogCanvas(bool enable) => canvas.On = enable;

    public SceneObject CreateBaseDialog(Vector2 dimensions, bool showBackground)
    {
        var panel = Copy("DialogPanel", canvas.Object).Get<DialogPanel>()!;
        panel.Rect.ExtraSize = dimensions;
        panel.Object.Active = true;
        panel.OpenDialog(showBackground);
        activeDialogs.Add(panel);
        return panel.Object;
    }

    public SceneObject CreateDialogContainer(Vector2 dimensions, Template container, bool showBackground)
    {
        EnableDialogCanvas(true);
        return container.Copy(CreateBaseDialog(dimensions, showBackground));
    }

    public StandardDialog GetStandardDialog(string headerText, string bodyText, string optionOneBtnText, string? optionTwoBtnText)
    {
        var dialog = CreateDialogContainer(StandardDialogDimensions, Find("StandardDialog"), showBackground: true).Get<StandardDialog>()!;
        dialog.SetText(headerText, bodyText, optionOneBtnText, optionTwoBtnText);
        return dialog;
    }

    public StandardDialog DisplayYesNoOptionDialog(string title, string text, Action? onCloseCallback, Action? onCancelClicked)
    {
        var dialog = GetStandardDialog(title, text, "Yes", "No");
        (dialog.OnCloseClicked, dialog.OnCancelClicked) = (onCloseCallback, onCancelClicked);
        dialog.InputBlocker = CreateInputBlocker(dialog.Object, onCloseCallback, setAsFirst: true);
        return dialog;
    }

    public StandardDialog DisplayCancelOptionDialog(string title, string text, bool inputBlockingOutsideDialog, Action? onCancelClicked)
    {
        var dialog = GetStandardDialog(title, text, "Cancel", null);
        (dialog.OnCloseClicked, dialog.OnCancelClicked) = (onCancelClicked, onCancelClicked);
        if (inputBlockingOutsideDialog) dialog.InputBlocker = CreateInputBlocker(dialog.Object, onCancelClicked, setAsFirst: true);
        return dialog;
    }

    public InputBlocker CreateInputBlocker(SceneObject toBlockFor, Action? onCloseCallback, bool setAsFirst)
    {
        var blocker = Copy("InputBlocker", null).Get<InputBlocker>()!;
        blocker.Initialize(onCloseCallback, toBlockFor, destroyAfterCallback: true, attachToRoot: true);
        blocker.Object.ChildIndex = setAsFirst ? 0 : int.MaxValue;
        return blocker;
    }

    public InputBlocker OnClickedInputBlocker(SceneObject rootTransform, BaseDialog? dialog, Action? onCloseCallback) =>
        CreateInputBlocker(rootTransform, () =>
        {
            onCloseCallback?.Invoke();
            if (dialog.Exists()) CloseDialog(dialog);
        }, setAsFirst: true);

    public void CloseDialog(BaseDialog dialogToClose)
    {
        var panel = activeDialogs.FindLast(panel => panel.Exists() && dialogToClose.Object.IsUnder(panel.Object));
        if (panel is null) return;
        panel.CloseDialog();
        activeDialogs.Remove(panel);
    }

    public void CloseAllDialogs()
    {
        DestroyAllDialogs();
        EnableDialogCanvas(false);
    }

    public void DestroyAllDialogs()
    {
        foreach (var panel in activeDialogs)
            if (panel.Exists()) panel.CloseDialog();
        activeDialogs.Clear();
    }

    private static DialogController Build()
    {
        var canvas = Scenes.FindObject(CanvasName, Inactive.Include)?.Get<Canvas>()
            ?? throw new InvalidOperationException($"Dialogs need a canvas named {CanvasName}.");
        return new SceneObject("Programming.TestServer.Dialogs.DialogController").Add<DialogController>(made =>
        {
            made.canvas = canvas;
            made.StandardDialogDimensions = canvas.Pixels * new Vector2(1 / 1.5f, 0.5f);
        });
    }

    private static Template Find(string name) =>
        Templates.Find(name) ?? throw new InvalidOperationException($"There is no template {name}.");

    private static SceneObject Copy(string template, SceneObject? parent) => Find(template).Copy(parent);
}
