using Desktop.Bench;
using Engine.Machine;
using Engine.Storage;

namespace Desktop;

/// <summary>Tells the user why the program cannot begin, in the machine's language: the app's own may stand in that very file.</summary>
internal static class HeldFileNotice
{
    public static bool WantsToTryAgain(HeldFileException error, StartOptions options)
    {
        var text = Words.OfApp(error.IsInUse ? "Start/File In Use" : "Start/File Not Allowed").Replace("[$]", error.Place);
        Console.Error.WriteLine(text);
        return !options.IsOffscreen && Notice.Ask("Companion", text, Words.OfApp("Start/Try Again"), Words.OfApp("Start/Close"));
    }
}
