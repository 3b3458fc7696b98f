using System.Text;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Storage;
using InstructionsLibrary;
using InstructionsLibrary.Reading;

namespace Gallery.InstructionsLibrary;

/// <summary>Opens any instruction file and shows its contents, or why it cannot be read.</summary>
public sealed class InstructionFilePage : GalleryPage
{
    private const int MostLines = 600, Indent = 28;

    private SceneObject content = null!;
    private ScrollView scroll = null!;
    private Label heading = null!;

    public override string Title => "Instruction files: what they hold, or what is wrong with them";

    public override IEnumerable<PageState> States =>
    [
        .. Samples.Select(file => new PageState(Path.GetFileNameWithoutExtension(file), () => Open(file))),
        .. HostileFiles.All.Select(file =>
            new PageState(file.Key, () => Show(file.Key, () => new MemoryStream(Encoding.UTF8.GetBytes(file.Value()))))),
    ];

    private static string[] Samples =>
        [.. Directory.GetFiles(Path.Combine(Folders.Packaged, "instructions"), "*.xml").Order(StringComparer.Ordinal)];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var side = Math.Clamp(root.Rect.Width * 0.22f, 190, 280);

        var files = root.PutScrollView("Files");
        files.Rect.Fill(24, 24, root.Rect.Width - 24 - side, 24);
        (files.Content!.Get<Column>()!.Spacing, files.Content.Get<Column>()!.Padding) = (12, new(0, 0, 0, 8));
        foreach (var state in States)
            files.Content.PutButton(state.Name, state.Name,
                HostileFiles.All.ContainsKey(state.Name) ? ButtonLook.Danger : ButtonLook.Plain).Clicked += state.Show;

        var path = root.PutTextInput("Path", "Path of another file");
        path.Rect.Fill(24 + side + 16, root.Rect.Height - 24 - 56, 24, 24);
        path.Deselected += typed =>
        {
            if (typed.Length > 0) Open(typed);
        };

        var card = root.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
        card.Rect.Fill(24 + side + 16, 24, 24, 96);
        heading = card.PutLabel("Heading", "", 24, 700);
        heading.Wraps = false;
        heading.SmallestSize = 14;
        heading.Rect.Fill(24, card.Rect.Height - 56, 24, 12);
        scroll = card.PutScrollView("Tree");
        scroll.Rect.Fill(24, 12, 24, 60);
        content = scroll.Content!;
        content.Get<Column>()!.Spacing = 2;
        Open(Samples[0]);
    }

    private void Open(string path) => Show(Path.GetFileName(path), () => File.OpenRead(path));

    private void Show(string name, Func<Stream> open)
    {
        foreach (var child in content.Children.ToArray()) child.DestroyNow();
        try
        {
            using var stream = open();
            var file = BuildingExperienceFactory.Create(stream, out var version);
            heading.Text = $"{file.Name}  ·  {name}  ·  version {version.Major}.{version.Minor}";
            var lines = InstructionTree.Describe(file);
            foreach (var line in lines.Take(MostLines)) Put(line);
            if (lines.Count > MostLines) Put(new(0, $"… and {lines.Count - MostLines} more lines"));
        }
        catch (Exception error) when (error is FormatException or VersionException or IOException or UnauthorizedAccessException)
        {
            heading.Text = $"{name} cannot be read";
            content.PutLabel("Error", error.Message).Tint = ColorLibrary.DarkRed;
        }
        scroll.Position = new(0, 1);
    }

    private void Put(TreeLine line)
    {
        var row = content.Put<Row>(line.Text, row =>
        {
            row.Padding = new(line.Depth * Indent, line.Depth == 0 ? 12 : 1, 0, 1);
            row.Spacing = 10;
            row.Align = Align.Left;
        }).Object;
        if (line.Colour is { } colour)
        {
            var dot = row.Put<Shape>("Colour", shape =>
            {
                shape.Corners = Corners.Pill;
                shape.Tint = colour;
                shape.Ring = 1;
                shape.RingColor = ColorLibrary.LightGrey;
            }).Object;
            var hints = dot.Add<SizeHints>();
            (hints.Width, hints.Height) = (14, 14);
        }
        row.PutLabel("Text", line.Text, line.Depth == 0 ? 20 : line.IsBrick ? 15 : 17,
            line.Depth == 0 ? 700 : line.IsBrick ? 500 : 600).Wraps = false;
        if (line.Details.Length == 0) return;
        var details = row.PutLabel("Details", line.Details, 15);
        (details.Wraps, details.Tint) = (false, ColorLibrary.Grey);
    }
}
