using System.Reflection;
using InstructionsPlatform.Experience.Testing;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Timeline;
using InstructionsPlatform.TimelineView;

namespace Journeys.Walks.Building;

/// <summary>What the open instructions show, read from their own parts.</summary>
internal sealed record Shown(BaseTimelineViewControl View, string Set, string Path)
{
    public static Shown? Now => TestingInterface.Instance is { } driver
        && driver.GetControlActiveInstance(typeof(BaseTimelineViewControl)) is BaseTimelineViewControl view
        && driver.GetCurrentSkuName() is { Length: > 0 } set && Read<IInstructionsTimeline>(view, "timeline") is not null
            ? new(view, set, driver.GetCurrentPathName())
            : null;

    public string Key => $"{Set} {Path}";
    public IInstructionsTimeline Timeline => Read<IInstructionsTimeline>(View, "timeline")!;
    public ITransition? Transition => Read<TimelinePlayer>(View, "player")?.CurrentTransition;

    /// <summary>Whether the reached step appears only after the confetti.</summary>
    public bool IsDelayed => Read<object>(View, "showReachedStep") is not null;

    /// <summary>Whether a card or pictures cover the step.</summary>
    public bool IsCovered => Read<object>(View, "closeCard") is not null || Read<object>(View, "endOptions") is not null;
    public bool HasArrived => Transition is { IsCompleted: true } and not BagOpeningTransitionHandler;
    public bool IsAtRest => !IsDelayed && !IsCovered && HasArrived;

    /// <summary>Reads a private field, also of a base class.</summary>
    public static T? Read<T>(object from, string field) where T : class
    {
        for (var type = from.GetType(); type is not null; type = type.BaseType)
            if (type.GetField(field, BindingFlags.Instance | BindingFlags.NonPublic) is { } found) return found.GetValue(from) as T;
        throw new MissingFieldException(from.GetType().Name, field);
    }
}
