using System.Globalization;
using System.Text;
using Engine.Time;
using Foundation.Logging;

namespace Journeys.Walks;

/// <summary>A walk that has been taken.</summary>
/// <param name="Script">With the steps that were taken.</param>
/// <param name="Found">The faults, by names without details.</param>
/// <param name="Text">What happened, with its time.</param>
internal sealed record WalkCourse(WalkScript Script, IReadOnlyDictionary<string, string> Found, string Text)
{
    /// <summary>Does whatever the seed says.</summary>
    public static WalkCourse Take(WalkKind kind, int seed)
    {
        var random = new Random(seed);
        return Take(kind, [.. kind.MakeSetting(random)], Steps);

        IEnumerable<string> Steps(WalkChild child)
        {
            yield return "tap Intro/Start";
            for (var count = random.Next(20, 150); count > 0; count--)
            {
                yield return child.Choose(random);
                if (random.Next(3) == 0) continue;
                yield return string.Create(CultureInfo.InvariantCulture, $"wait {random.NextDouble() * child.LongestPause:0.00}");
            }
        }
    }

    /// <param name="until">The fault with which the walk ends.</param>
    public static WalkCourse Take(WalkScript script, string? until = null) => Take(script.Kind, script.Setting, _ => script.Steps, until);

    public override string ToString() => $"{string.Join('\n', Found.Select(static fault => $"{fault.Key}: {fault.Value}"))}\n{Text}";

    private static WalkCourse Take(WalkKind kind, IReadOnlyList<string> setting, Func<WalkChild, IEnumerable<string>> steps,
        string? until = null)
    {
        var (taken, text, heard) = (new List<string>(), new StringBuilder(), 0);
        var walk = kind.Begin(setting);
        // The program's log, from this level on, is added to the course.
        using var log = Enum.TryParse(Environment.GetEnvironmentVariable("COMPANION_LOG"), out LogLevel level) ? new HeardLog(level) : null;
        var found = walk.Truth.Found;
        using (walk)
        {
            walk.Noted += Note;
            try
            {
                foreach (var step in steps(walk.Child))
                {
                    if (HasEnded()) break;
                    if (log is not null) LogManager.RootLevel = level; // each start of the program silences it
                    taken.Add(step);
                    Note(step);
                    if (!walk.Take(step)) Note("   (not possible)");
                }
                if (!HasEnded())
                {
                    Note("-- now the obvious");
                    walk.Child.DoTheObvious();
                }
            }
            catch (Exception error) { walk.Truth.Find($"Thrown: {error.GetType().Name}", error.ToString()); }
        }
        return new(new(kind, setting, taken), found, text.ToString());

        bool HasEnded() => until is not null && found.ContainsKey(until);

        void Note(string what)
        {
            for (; heard < log?.Records.Count; heard++) text.Append("            | ").Append(log.Lines[heard]).Append('\n');
            text.Append(CultureInfo.InvariantCulture, $"{Clock.Now,8:0.0}  {what}\n");
        }
    }
}
