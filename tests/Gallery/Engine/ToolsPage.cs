using App.Utility;
using Engine.Controls;
using Engine.Objects;

namespace Gallery.Engine;

public sealed class ToolsPage : GalleryPage
{
    public override string Title => "Immediate controls for developers";

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        root.Add<Menu>();
    }

    private sealed class Menu : Component
    {
        private ToolArea frame = new(24, 24, 420, 330);
        private bool isOn = true;
        private float scrolled;
        private int presses;

        protected override void Created() => Tools.Show(this, DrawTools);

        private void DrawTools(Tools tools)
        {
            frame = tools.Window(1, frame, "Console");
            tools.Row();
            if (tools.Button("Clear", 80)) presses = 0;
            if (tools.Button("Add a line")) presses++;
            isOn = tools.Toggle(isOn, "Show lines");
            tools.End();
            scrolled = tools.Scroll(scrolled, 404, 230);
            for (var i = 0; isOn && i < 12 + presses; i++)
            {
                tools.Tint = i % 4 == 0 ? ColorLibrary.Yellow : ColorLibrary.White;
                tools.Label(i % 5 == 3
                    ? "A long line that needs more than the width of the window, so it goes on in the next one"
                    : $"Line {i + 1}");
            }
            tools.EndScroll();
            tools.End();
        }
    }
}
