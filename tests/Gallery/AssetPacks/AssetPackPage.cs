/*
 * Turns an asset-pack file into a figure's image and lists both side by side. Open reads a file
 * and hands its bytes to Show, which lists the pack's versions and entries and fills the version
 * choice; Make then builds the full image or an update and lists its header, sections and orders.
 * The steps pass their results on in fields: figure and pack for Make, made for Save. Errors of
 * the expected kinds end in Refuse, which writes the reason on the card and hides Save.
 */
using System.Buffers.Binary;
using System.Numerics;
using App.Utility;
using AssetPacks;
using DeviceSdk.OverTheAir;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Storage;
using FigureSimulator.Figures;

namespace Gallery.AssetPacks;

/// <summary>Converts an asset-pack file into the image that is sent to a figure, or shows why this fails.</summary>
public sealed class AssetPackPage : GalleryPage
{
    private const int Gap = 24;

    private SceneObject file = null!, image = null!, save = null!;
    private DropDown since = null!;
    private Label fileHeading = null!, imageHeading = null!;
    private AssetPackModel? pack;
    private FigureKind figure = FigureKind.Pelto;
    private byte[]? made;

    public override string Title => "Asset packs: a file in, a figure's image out";

    /// <summary>
    /// The damaged packs are made from the first sample when their state is chosen. "Update" has to
    /// stay last, because Build leaves out the last state when it makes the file buttons. Its
    /// choice 2 is the pack's second version, which is on offer only if the pack has three or more.
    /// </summary>
    public override IEnumerable<PageState> States =>
    [
        .. Samples.Select(path => new PageState(KindOf(path).Name, () => Open(path))),
        .. DamagedPacks.All.Select(damage =>
            new PageState(damage.Key, () => Show(damage.Key, FigureKind.Pelto, damage.Value(File.ReadAllBytes(Samples[0]))))),
        new("Update", () => since.Value = 2),
    ];

    /// <summary>
    /// Read from disk at each use and sorted by TovanId, so Samples[0] is a file with the lowest
    /// id; there has to be at least one.
    /// </summary>
    private static string[] Samples =>
        [.. Directory.GetFiles(Path.Combine(Folders.Packaged, "AssetPack"), "*.bin", SearchOption.AllDirectories)
            .OrderBy(path => KindOf(path).TovanId)];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var side = Math.Clamp(root.Rect.Width * 0.18f, 150, 220);
        // Four gaps: at both edges and between the three columns. A width of 1000 gives a list of
        // 180 and two cards of (1000 - 180 - 96) / 2 = 362.
        var half = (root.Rect.Width - side - 4 * Gap) / 2;

        var files = root.PutScrollView("Files");
        files.Rect.Fill(Gap, Gap, root.Rect.Width - Gap - side, Gap);
        (files.Content!.Get<Column>()!.Spacing, files.Content.Get<Column>()!.Padding) = (12, new(0, 0, 0, 8));
        foreach (var state in States.SkipLast(1))
            files.Content.PutButton(state.Name, state.Name,
                DamagedPacks.All.ContainsKey(state.Name) ? ButtonLook.Danger : ButtonLook.Plain).Clicked += state.Show;

        var path = root.PutTextInput("Path", "Path of another file");
        path.Rect.Fill(side + 2 * Gap, root.Rect.Height - Gap - 56, Gap, Gap);
        path.Deselected += typed =>
        {
            if (typed.Length > 0) Open(typed);
        };

        (file, fileHeading) = PutCard(root, "File", side + 2 * Gap, half + 2 * Gap, top: 60);
        (image, imageHeading) = PutCard(root, "Image", side + half + 3 * Gap, Gap, top: 116);
        // The button and the drop-down hang on the card, two parents above the lines, so that
        // Clear(image) doesn't destroy them.
        var button = SidePanel.PutButton(image.Parent!.Parent!, "Save", Save);
        save = button.Object;
        button.Rect.Pin(Vector2.One, new(-Gap, -14), new(72, 36));
        imageHeading.Rect.Fill(Gap, imageHeading.Rect.ParentRect!.Height - 52, Gap + 80, 12);
        since = image.Parent!.Parent!.PutDropDown("Since", []);
        since.Rect.Fill(Gap, since.Object.Parent!.Rect.Height - 104, Gap, 60);
        since.Label!.Size = 16;
        // Choice 0 asks for a full image; choice n stands for key n - 1, so the options must keep
        // the order of Content.Keys.
        since.Changed += choice => Make(choice == 0 ? null : pack!.Content.Keys.ElementAt(choice - 1));
        // Comes last because Show uses both cards, the drop-down and Save.
        Open(Samples[0]);
    }

    private static (SceneObject Lines, Label Heading) PutCard(SceneObject root, string name, float left, float right, float top)
    {
        var card = root.Put<Shape>(name, shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
        card.Rect.Fill(left, Gap, right, 96);
        var heading = card.PutLabel("Heading", "", 22, 700);
        (heading.Wraps, heading.SmallestSize) = (false, 10);
        heading.Rect.Fill(Gap, card.Rect.Height - 52, Gap, 12);
        var scroll = card.PutScrollView("Lines");
        scroll.Rect.Fill(Gap, 12, Gap, top);
        scroll.Content!.Get<Column>()!.Spacing = 2;
        return (scroll.Content, heading);
    }

    /// <summary>
    /// Goes by the start of the file name, case included; a name that fits none counts as Pelto.
    /// </summary>
    private static FigureKind KindOf(string path) =>
        new[] { FigureKind.Pelto, FigureKind.Varno, FigureKind.Lirra }
            .FirstOrDefault(kind => Path.GetFileName(path).StartsWith(kind.Name, StringComparison.Ordinal), FigureKind.Pelto);

    private void Open(string path)
    {
        // The bytes are read before Show is entered, so a failed read leaves the figure, the pack
        // and the image card's lines as they were.
        try { Show(Path.GetFileName(path), KindOf(path), File.ReadAllBytes(path)); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Refuse(fileHeading, file, Path.GetFileName(path), error.Message);
        }
    }

    private void Show(string name, FigureKind kind, byte[] bytes)
    {
        (figure, pack) = (kind, null);
        Clear(file);
        Clear(image);
        since.Object.Active = false;
        imageHeading.Text = "No image";
        try
        {
            // A bad pack shows itself in two ways: false, which is reported as an impossible entry
            // size, or an exception, whose own message is shown.
            if (!AssetPackModel.TryDeserialize(bytes, out pack))
            {
                Refuse(fileHeading, file, name, "One of its entries has a size that cannot be.");
                return;
            }
        }
        catch (Exception error) when (error is IOException or InvalidDataException)
        {
            Refuse(fileHeading, file, name, error.Message);
            return;
        }
        fileHeading.Text = $"{name}, {bytes.Length:N0} bytes";
        foreach (var (version, entries) in pack!.Content)
        {
            Put(file, $"Version {version}", "", isTitle: true);
            foreach (var entry in entries)
                Put(file, $"{Sign(entry.Command)} {entry.AssetType} {entry.FileId}",
                    entry.Command == AssetUpdateCommand.Add ? $"{entry.FileSize:N0}" : "", Tint(entry.Command));
        }
        // The last version is left out, since a figure that has it needs no update. Versions 1, 2
        // and 3 give the empty figure, 1 and 2.
        since.Options = ["For an empty figure", .. pack.Content.Keys.SkipLast(1).Select(version => $"For a figure with {version}")];
        since.SetSilently(0);
        since.Object.Active = true;
        Make(null);
    }

    private void Make(VersionModel? version)
    {
        Clear(image);
        // If this throws, made keeps the previous image, but Refuse hides Save, so that one isn't
        // saved under the new choice.
        try { made = version is null ? pack!.GetFullOad(figure.TovanId) : pack!.GetOadUpdate(version, figure.TovanId); }
        catch (Exception error) when (error is ArgumentException or InvalidOperationException)
        {
            Refuse(imageHeading, image, "The image", error.Message);
            return;
        }
        save.Active = true;
        var reader = new OADImageReader(made);
        var header = reader.GetHeader();
        imageHeading.Text = $"{figure.Name}'s image, {made!.Length:N0} bytes";
        Put(image, "Checksum", $"{header.OADImageCRC32:X8}");
        Put(image, "Radio chip", reader.GetCircuitString());
        foreach (var section in reader.GetSections())
            Put(image, section.SegmentInfo.OADSegmentType == OADDefines.SEGMENT_TYPE_SECURITY_INFO ? "Signature" : "Orders",
                $"{section.SegmentInfo.OADPayloadLength:N0}");
        PutOrders(made.AsSpan(141));
    }

    private void PutOrders(ReadOnlySpan<byte> orders)
    {
        // An order is 12 bytes of command (2), type (2), id (4) and payload length (4),
        // little-endian, and then the payload. A length of 4 moves on by 16 bytes, a length of 0
        // by 12. The orders have to fill the span exactly, as a cut one makes a read or the slice
        // throw.
        while (!orders.IsEmpty)
        {
            var command = (AssetUpdateCommand)BinaryPrimitives.ReadUInt16LittleEndian(orders);
            var type = (AssetType)BinaryPrimitives.ReadUInt16LittleEndian(orders[2..]);
            var id = BinaryPrimitives.ReadUInt32LittleEndian(orders[4..]);
            var length = BinaryPrimitives.ReadInt32LittleEndian(orders[8..]);
            var words = command switch
            {
                AssetUpdateCommand.Format => "Forget everything",
                AssetUpdateCommand.Version =>
                    $"Be version {VersionModel.FromUInt32(BinaryPrimitives.ReadUInt32LittleEndian(orders[12..]))}",
                _ => $"{Sign(command)} {type} {id}",
            };
            Put(image, words, command == AssetUpdateCommand.Add ? $"{length:N0}" : "", Tint(command));
            orders = orders[(12 + length)..];
        }
    }

    private void Save()
    {
        // The name holds the figure and the pack's latest version, not the choice, so a full image
        // and an update go to the same path and the later one replaces the earlier.
        var path = Path.Combine(Folders.User, $"{figure.Name}-{pack!.LatestVersion}.img");
        File.WriteAllBytes(path, made!);
        imageHeading.Text = $"Saved as {path}";
    }

    private void Refuse(Label heading, SceneObject lines, string name, string why)
    {
        Clear(lines);
        heading.Text = $"{name}: refused";
        save.Active = false;
        lines.PutLabel("Error", why, 18).Tint = ColorLibrary.DarkRed;
    }

    private static string Sign(AssetUpdateCommand command) => command == AssetUpdateCommand.Delete ? "−" : "+";
    private static Color Tint(AssetUpdateCommand command) =>
        command == AssetUpdateCommand.Delete ? ColorLibrary.DarkRed : ColorLibrary.AlmostBlack;

    private static void Clear(SceneObject lines)
    {
        // Destroying a child can change Children, so the loop goes over a copy.
        foreach (var child in lines.Children.ToArray()) child.DestroyNow();
    }

    private static void Put(SceneObject lines, string text, string number, Color? tint = null, bool isTitle = false)
    {
        var row = lines.Put<Row>(text, row => row.Padding = new(isTitle ? 0 : 16, isTitle ? 8 : 0, 0, 0)).Object;
        var label = row.PutLabel("Text", text, 16, isTitle ? 700 : 500);
        (label.Wraps, label.Tint) = (false, tint ?? ColorLibrary.AlmostBlack);
        // The text takes the spare width, which pushes the number to the right edge.
        label.Object.Add<SizeHints>(hints => hints.FlexibleWidth = 1);
        var value = row.PutLabel("Number", number, 16, 700);
        (value.Wraps, value.Align) = (false, TextAlign.Right);
    }
}
