using System.Reflection;
using Engine;
using Xunit.Sdk;
using Xunit.v3;

[assembly: LoggedErrors]
[assembly: AssemblyFixture(typeof(LoggedErrors))]

/// <summary>
/// Fails a test behind which something has failed: the engine catches what components and listeners throw, logs it and goes on. A test
/// that expects errors takes them.
/// </summary>
[AttributeUsage(AttributeTargets.Assembly)]
public sealed class LoggedErrors : BeforeAfterTestAttribute, IDisposable
{
    private static readonly List<(ITest? Test, LogEntry Entry)> left = [];

    static LoggedErrors() => EngineLog.Reported += static entry =>
    {
        if (entry.Kind is LogKind.Error or LogKind.Exception) lock (left) left.Add((TestContext.Current.Test, entry));
    };

    /// <summary>Returns what this test, or a thread of none, has logged since the last call. It no longer fails the test.</summary>
    public static LogEntry[] Take()
    {
        var test = TestContext.Current.Test;
        lock (left)
        {
            var own = left.ToLookup(one => (one.Test ?? test) == test);
            left.Clear();
            left.AddRange(own[false]);
            return [.. own[true].Select(static one => one.Entry)];
        }
    }

    public override void After(MethodInfo methodUnderTest, IXunitTest test) => Check(Take());

    /// <summary>What is logged only while a test is cleared away fails the whole run, at its end.</summary>
    public void Dispose()
    {
        lock (left) Check([.. left.Select(static one => one.Entry with { Text = $"{one.Test?.TestDisplayName}: {one.Entry.Text}" })]);
    }

    private static void Check(LogEntry[] errors)
    {
        if (errors.Length > 0) Assert.Fail(string.Join('\n', errors.Select(static error => error.Text + "\n" + error.Stack)));
    }
}
