using App.UI.Navigation;
using App.UI.Navigation.Transitions;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using static App.UI.Popups.PopupConstraints;

namespace App.UI.Popups;

/// <summary>Template of the popup: a white panel with a round icon on its top edge.</summary>
[Template("Screens/Popup", Label = NavigationView.ScreenTemplateLabel)]
internal static class PopupScreen
{
    private const float LineWidth = 160;

    internal static NavigationScreenPopup Make()
    {
        var screen = SceneObject.NewUi("NavigationScreenPopup");
        screen.Rect.Fill();
        TimelineTransitionHelper.AddTo(screen);

        // Phones are so low that a smaller icon leaves room for the text.
        var icon = Device.IsTablet ? 96f : 72f;
        var ring = Device.IsTablet ? 8f : 6f;
        var overEdge = icon / 2 + ring;

        var panel = screen.Put<Shape>("Panel", shape =>
        {
            shape.Corners = 32;
            shape.Shadow = 8;
            shape.ShadowColor = ColorLibrary.Night.WithOpacity(0.3f);
        });
        panel.Rect.Position2 = new(0, -16); // centres the panel together with its icon
        var column = panel.Object.Add<Column>(column =>
        {
            column.Padding = Device.IsTablet
                ? new(MarginHorizontal, (int)overEdge + 16, MarginHorizontal, MarginVertical + (int)Button.Lip)
                : new(MarginHorizontal, (int)overEdge + 6, MarginHorizontal, MarginVertical / 2 + (int)Button.Lip);
            column.Spacing = Device.IsTablet ? Spacing : Spacing - 8;
            column.Align = Align.Top;
            column.SizesWidth = false;
            column.SizesHeight = false;
        });

        var scroll = panel.Object.PutScrollView("ScrollableArea");
        ScrollHint.Put(scroll, ColorLibrary.White);
        var (texts, pictures) = PutContent(scroll.Content!);

        var rationale = panel.Object.Put<Column>("RationaleContainer", rationale =>
        {
            rationale.Spacing = 8;
            rationale.StretchesWidth = true;
        });
        rationale.Object.Add<FitContent>(fit => fit.Height = Fit.Preferred);

        // The caller lists the main button first; it is shown at the right, within reach of the thumb.
        var buttons = panel.Object.Put<Row>("Buttons", row => (row.Spacing, row.Align, row.IsReversed) = (16, Align.Middle, true));
        buttons.Rect.SetHeight(Button.Height);

        var background = panel.Object.Put<Shape>("Icon", shape => (shape.Corners, shape.Ring) = (Corners.Pill, ring));
        background.Object.Add<SizeHints>(hints => hints.IgnoreLayout = true);
        Hang(background.Rect, 0, new(icon));
        var picture = background.Object.Put<Picture>("Picture");
        picture.Rect.ExtraSize = new(icon / 2);
        var line = panel.Object.Put<Shape>("Line", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.LightGrey));
        line.Object.Add<SizeHints>(hints => hints.IgnoreLayout = true);
        Hang(line.Rect, -overEdge - (Device.IsTablet ? 8 : 3), new(LineWidth, 3));

        var iconManager = panel.Object.Add<PopupIconManager>(manager =>
        {
            (manager.Background, manager.IconImage, manager.Line) = (background, picture, line);
            manager.PopupIconProvider = Packaged.Load<PopupIconProvider>(nameof(PopupIconProvider))!;
        });
        var buttonManager = panel.Object.Add<PopupButtonManager>(manager =>
        {
            manager.ButtonContainer = buttons.Object;
            manager.MinButtonWidth = 232;
        });
        var contentManager = panel.Object.Add<PopupContentManager>(manager =>
            (manager.ScrollableContent, manager.PictureContainer, manager.RationaleContainer) = (texts, pictures, rationale.Object));
        var sizeManager = panel.Object.Add<PopupSizeManager>(manager =>
        {
            (manager.MinWidth, manager.MaxWidth, manager.MaxTextWidth) = (560, 720, 640);
            manager.MaxHeight = Device.IsTablet ? 640 : MaxPopupHeight;
            (manager.MainLayoutGroup, manager.ButtonsContainer, manager.RationaleContainer) = (column, buttons.Rect, rationale.Rect);
            (manager.ScrollableArea, manager.ScrollContentContainer) = (scroll.Rect, scroll.Content!.Rect);
        });
        return screen.Add<NavigationScreenPopup>(popup =>
        {
            (popup.ScreenType, popup.ScreenDisplayLayer) = (UiScreenType.Popup, UiScreenDisplayLayer.Popup);
            (popup.DefaultTransitionInType, popup.DefaultTransitionOutType) = (TransitionConfigType.PopupIn, TransitionConfigType.PopupOut);
            (popup.PopupIconManager, popup.PopupButtonManager, popup.PopupContentManager) = (iconManager, buttonManager, contentManager);
            (popup.PopupSizeManager, popup.ScrollRect, popup.Panel) = (sizeManager, scroll, panel.Object.Add<UiGroup>());
        });
    }

    /// <summary>A single column; on phones the pictures are beside the texts.</summary>
    private static (SceneObject Texts, SceneObject Pictures) PutContent(SceneObject content)
    {
        if (Device.IsTablet)
        {
            var all = PutColumn(content, "All");
            all.Get<Column>()!.Padding = new(0, 0, 0, 4);
            return (all, all);
        }
        var line = content.Put<Row>("Line", row => (row.Spacing, row.Align) = (Spacing, Align.Middle)).Object;
        var pictures = PutColumn(line, "Pictures");
        return (PutColumn(line, "Texts"), pictures);

        static SceneObject PutColumn(SceneObject parent, string name) =>
            parent.Put<Column>(name, column => column.StretchesWidth = true).Object;
    }

    /// <summary>Centres an element on the panel's top edge, shifted up by <paramref name="up"/>.</summary>
    private static void Hang(UiRect rect, float up, System.Numerics.Vector2 size)
    {
        (rect.AnchorLow, rect.AnchorHigh) = (new(0.5f, 1), new(0.5f, 1));
        (rect.ExtraSize, rect.Position2) = (size, new(0, up));
    }
}
