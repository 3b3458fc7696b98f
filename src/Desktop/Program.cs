using Desktop;
using Engine;

if (args.Contains("--help"))
{
    Console.WriteLine(StartOptions.Usage);
    return 0;
}
if (StartOptions.Read(args, out var fault) is not { } options)
{
    Console.Error.WriteLine(fault + "\n" + StartOptions.Usage);
    return 2;
}

EngineLog.Reported += entry =>
{
    if (entry.Kind is LogKind.Error or LogKind.Exception) Console.Error.WriteLine(entry.Stack.Length > 0 ? entry.Stack : entry.Text);
};

try
{
    using var run = ProgramRun.Start(options);
    run?.Play();
    return 0;
}
catch (InvalidOperationException error)
{
    Console.Error.WriteLine($"{error.Message}. The option --offscreen runs the program without a window.");
    return 1;
}
