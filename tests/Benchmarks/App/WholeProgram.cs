using System.Collections;
using Desktop;
using Engine.Storage;
using Engine.Time;

namespace Benchmarks.App;

/// <summary>Runs the whole program as in normal use, drawn by software.</summary>
internal static class WholeProgram
{
    /// <param name="options">How it starts; it gets new folders.</param>
    /// <param name="play">Uses the program and must end it.</param>
    public static void Play(StartOptions options, Func<ProgramRun, IEnumerator> play)
    {
        var data = Directory.CreateTempSubdirectory("companion-");
        try
        {
            using var program = ProgramRun.Start(options with
            {
                Data = Path.Combine(data.FullName, "user"),
                Services = Path.Combine(data.FullName, "services"), // those of another program have other content
                IsOffscreen = true,
            })!;
            Routine.Start(play(program));
            program.Play();
        }
        finally { data.Delete(recursive: true); }
    }

    /// <summary>Plays with additional content.</summary>
    /// <param name="part">The folder of the packaged content that gets additional files.</param>
    /// <param name="add">Adds files to the second folder, which already links to everything in the first.</param>
    /// <param name="everyFrame">Called in every frame, to measure or count something.</param>
    /// <param name="play">Uses the program and must end it.</param>
    public static void Play(string part, Action<string, string> add, Action everyFrame, IEnumerator play)
    {
        var (content, packaged) = (Directory.CreateTempSubdirectory("companion-").FullName, Folders.Packaged);
        try
        {
            Link(packaged, content, except: part);
            var (known, all) = (Path.Combine(packaged, part), Directory.CreateDirectory(Path.Combine(content, part)).FullName);
            Link(known, all);
            add(known, all);
            Folders.Packaged = content;
            Play(new(), _ =>
            {
                Loop.Every(Phase.Input, everyFrame);
                return play;
            });
        }
        finally
        {
            Folders.Packaged = packaged;
            Directory.Delete(content, recursive: true);
        }
    }

    private static void Link(string from, string to, string except = "")
    {
        foreach (var entry in new DirectoryInfo(from).EnumerateFileSystemInfos())
            if (entry.Name != except) File.CreateSymbolicLink(Path.Combine(to, entry.Name), entry.FullName);
    }
}
