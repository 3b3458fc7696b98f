using System.Globalization;
using Engine.Storage;
using Engine.Time;
using FigureSimulator;
using FigureSimulator.Radio;

namespace Desktop.Bench;

/// <summary>
/// Writes every text between the app and its Bluetooth module to a file, a line for each: the time, the way it goes and
/// the text itself.
/// </summary>
internal sealed class TextRecorder : IDisposable
{
    private readonly ToyBox box;
    private readonly StreamWriter writer;

    public TextRecorder(ToyBox box)
    {
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write, Share = FileShare.ReadWrite };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        (this.box, writer) = (box, new(File, options));
        box.TextPassed += Write;
    }

    public static string File => Path.Combine(Folders.User, "bluetooth.txt");

    public void Dispose()
    {
        box.TextPassed -= Write;
        writer.Dispose();
    }

    private void Write(ModuleText text) =>
        writer.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{Clock.Now:0.000} {(text.FromApp ? '>' : '<')} {text.Text}"));
}
