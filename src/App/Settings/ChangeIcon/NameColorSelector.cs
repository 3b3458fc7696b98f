using App.Figures.Pictures;
using App.UI.Buttons;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace App.Settings.ChangeIcon;

/// <summary>A row of colours, one of which is selected.</summary>
public sealed class NameColorSelector : Component
{
    private readonly List<NameColorButton> buttons = [];
    private bool isActive;
    private Action<string>? onColorKeySet;
    private IReadOnlyList<KeyColorPair> selectableColors = [];

    [Designed] public SceneObject _contentContainer = null!;

    /// <summary>Shows the selected colour.</summary>
    [Designed] public Shape _targetImage = null!;

    public void Activate(string currentKey, IReadOnlyList<KeyColorPair> colors, Action<string> onColorKeySet)
    {
        if (isActive) return;
        selectableColors = colors;
        foreach (var (key, color) in colors)
        {
            var button = Templates.Copy<NameColorButton>(_contentContainer);
            button.Object.Name = key;
            button.Init(OnNameColorClicked, key, color);
            buttons.Add(button);
        }
        this.onColorKeySet = onColorKeySet;
        OnNameColorClicked(currentKey);
        isActive = true;
    }

    public void Deactivate()
    {
        (isActive, onColorKeySet) = (false, null);
        buttons.Clear();
        _contentContainer.DeleteChildren();
    }

    public void OnNameColorClicked(string key)
    {
        buttons.ForEach(button => button.SetActive(key));
        _targetImage.Tint = selectableColors.FirstOrDefault(pair => pair.Key == key).Color;
        onColorKeySet?.Invoke(key);
    }
}

[Template]
public sealed class NameColorButton : Component
{
    public const float ActivatedSize = 80, DeactivatedSize = 72;

    [Designed] public Button button = null!;
    [Designed] public Shape image = null!;
    [Designed] public SceneObject frame = null!;
    private string key = "";

    public void Init(Action<string> onClick, string key, Color color)
    {
        this.key = key;
        button.Clicked += () => onClick(key);
        image.Tint = color;
        frame.Active = false;
    }

    public void SetActive(string selectedKey)
    {
        frame.Active = key == selectedKey;
        var size = frame.Active ? ActivatedSize : DeactivatedSize;
        Rect.ExtraSize = new(size);
        var hints = Get<SizeHints>()!;
        (hints.Width, hints.Height) = (size, size);
    }

    private static NameColorButton Make()
    {
        var made = SceneObject.NewUi(nameof(NameColorButton));
        made.Add<SizeHints>();
        var image = made.Add<Shape>(shape => (shape.Corners, shape.Ring, shape.RingGap) = (Corners.Pill, 4, -4));
        var frame = made.Put<Shape>("Frame", shape =>
        {
            shape.Corners = Corners.Pill;
            shape.Tint = ColorLibrary.Transparent;
            shape.Ring = 4;
            shape.RingGap = 4;
            shape.RingColor = ColorLibrary.BrightBlue;
            shape.CatchesTouches = false;
        });
        frame.Rect.Fill();
        var button = made.Add<Button>();
        made.Add<PressShrink>();
        made.Add<ButtonAudio>();
        return made.Add<NameColorButton>(color => (color.button, color.image, color.frame) = (button, image, frame.Object));
    }
}
