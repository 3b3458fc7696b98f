using System.Collections;
using Engine.Objects;
using Engine.Time;

namespace Engine.Content;

/// <summary>Loads everything with one label over several frames, so that each frame still has time to be drawn.</summary>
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

    /// <summary>The loaded part, from 0 to 1.</summary>
    public float Progress => templates.Count == 0 ? 1 : (float)arrived / templates.Count;

    /// <summary>Calls <paramref name="each"/> with every template of the label, or with its data, in the order of their names.</summary>
    public static Labelled Load<T>(string label, Action<T> each) where T : class => new(label, template =>
    {
        if ((template as T ?? template.Data as T) is { } wanted) each(wanted);
    });

    /// <summary>Stops loading; objects made from the templates loaded so far stay.</summary>
    public void Release() => routine.Stop();

    private IEnumerator Arrive(Action<Template> each)
    {
        var until = 0.0;
        foreach (var template in templates)
        {
            // With the hand-driven clock exactly one template is loaded in each frame, so that every run is alike.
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
