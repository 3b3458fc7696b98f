using System.Collections;
using Engine.Objects;
using Engine.Time;

namespace Engine.Content;

/// <summary>Everything with one label, on its way: each frame takes in only what leaves it time to be drawn.</summary>
public sealed class Labelled
{
    private const double TimeInFrame = 0.004;

    private readonly IReadOnlyList<Template> templates;
    private readonly Routine routine;
    private int arrived;

    private Labelled(string label, Action<Template> each)
    {
        templates = Templates.WithLabel(label);
        routine = Routine.Start(Arrive(each));
    }

    public bool IsDone => arrived == templates.Count;

    /// <summary>From 0 to 1.</summary>
    public float Progress => templates.Count == 0 ? 1 : (float)arrived / templates.Count;

    /// <summary>Calls back with each template, or with the designer's data, in the order of their names.</summary>
    public static Labelled Load<T>(string label, Action<T> each) where T : class => new(label, template =>
    {
        if ((template as T ?? template.Data as T) is { } wanted) each(wanted);
    });

    /// <summary>What has not arrived yet never will; what was made from the others stays.</summary>
    public void Release() => routine.Stop();

    private IEnumerator Arrive(Action<Template> each)
    {
        var until = 0.0;
        foreach (var template in templates)
        {
            // By the hand-driven clock every run is alike: one in each frame.
            if (Clock.IsHandDriven || Clock.Running >= until)
            {
                yield return null;
                until = Clock.Running + TimeInFrame;
            }
            Guard.Run(each, template);
            arrived++;
        }
    }
}
