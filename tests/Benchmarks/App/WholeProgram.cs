using System.Collections;
using Desktop;
using Engine.Storage;
using Engine.Time;

namespace Benchmarks.App;

/// <summary>The program as people use it, drawn by software, with more content than comes with it.</summary>
internal static class WholeProgram
{
    /// <param name="part">The folder of the content to which something is added.</param>
    /// <param name="add">Adds to the second folder, which begins with all that stands in the first.</param>
    /// <param name="everyFrame">What is counted.</param>
    /// <param name="play">Ends the program.</param>
    public static void Play(string part, Action<string, string> add, Action everyFrame, IEnumerator play)
    {
        var (data, packaged) = (Directory.CreateTempSubdirectory("companion-"), Folders.Packaged);
        try
        {
            var content = data.CreateSubdirectory("content").FullName;
            Link(packaged, content, except: part);
            var (known, all) = (Path.Combine(packaged, part), Directory.CreateDirectory(Path.Combine(content, part)).FullName);
            Link(known, all);
            add(known, all);
            Folders.Packaged = content;
            using var program = ProgramRun.Start(new() { Data = Path.Combine(data.FullName, "user"), IsOffscreen = true })!;
            Loop.Every(Phase.Input, everyFrame);
            Routine.Start(play);
            program.Play();
        }
        finally
        {
            Folders.Packaged = packaged;
            data.Delete(recursive: true);
        }
    }

    private static void Link(string from, string to, string except = "")
    {
        foreach (var entry in new DirectoryInfo(from).EnumerateFileSystemInfos())
            if (entry.Name != except) File.CreateSymbolicLink(Path.Combine(to, entry.Name), entry.FullName);
    }
}
