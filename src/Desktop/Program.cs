using Desktop;
using Engine;
using Engine.Machine;
using Engine.Storage;
using Foundation.Logging;

if (args.Contains("--help"))
{
    Console.Write(StartOptions.Usage);
    return 0;
}
if (StartOptions.Read(args, out var fault) is not { } options)
{
    Console.Error.Write(fault + "\n" + StartOptions.Usage);
    return 2;
}

// The app's log may be silent; what the engine has to say about broken things is always heard.
EngineLog.Reported += entry =>
{
    if (entry.Kind is LogKind.Error or LogKind.Exception) Console.Error.WriteLine(entry.Stack.Length > 0 ? entry.Stack : entry.Text);
    else if (options.Log <= (entry.Kind == LogKind.Warning ? LogLevel.WARN : LogLevel.INFO)) Console.WriteLine(entry.Text);
};

while (true)
{
    try
    {
        using var run = ProgramRun.Start(options);
        if (run is null)
            Console.WriteLine("The program runs already; its window has what you asked for. After an update, close it and start again.");
        run?.Play();
        return 0;
    }
    catch (HeldFileException error)
    {
        if (!HeldFileNotice.WantsToTryAgain(error, options)) return 1;
    }
    catch (DamagedProgramException error) { return End(error.Message); }
    catch (InvalidOperationException error) { return End($"{error.Message}. The option --offscreen runs the program without a window."); }
    catch (TimeoutException error) { return End($"{error.Message}."); }
    catch (Exception error) when (error is IOException or UnauthorizedAccessException)
    {
        return End($"The user's files cannot be kept there: {error.Message} The option --data names another folder.");
    }
}

int End(string sentence)
{
    Console.Error.WriteLine(sentence);
    // Without a terminal nobody has read that: the program was started by an icon.
    if (!options.IsOffscreen && Console.IsErrorRedirected) Notice.Show("Companion", sentence);
    return 1;
}
