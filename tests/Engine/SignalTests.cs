using System.Runtime.InteropServices;
using Engine.Storage;
using Engine.Time;

namespace Engine.Tests;

public sealed partial class SignalTests
{
    private const int HangUp = 1, Terminate = 15;

    /// <summary>By the system, which is about to end, or by a terminal that was closed.</summary>
    [Theory]
    [InlineData(Terminate)]
    [InlineData(HangUp)]
    public void A_program_that_is_told_to_end_saves_its_data(int signal)
    {
        var (output, errors) = (Console.Out, Console.Error);
        var folder = Directory.CreateTempSubdirectory("companion-signal-").FullName;
        try
        {
            using (var run = EngineRun.Start())
            {
                Folders.User = folder;
                Loop.Next(Phase.EndOfFrame, () => Raise(signal));
                run.Play();
                SavedValues.Set("learnt", "at the end");
            }
            Assert.Contains("at the end", File.ReadAllText(Path.Combine(folder, "preferences.json")));
        }
        finally
        {
            Console.SetOut(output);
            Console.SetError(errors);
            Directory.Delete(folder, recursive: true);
        }
    }

    [LibraryImport("libc", EntryPoint = "raise")]
    private static partial int Raise(int signal);
}
