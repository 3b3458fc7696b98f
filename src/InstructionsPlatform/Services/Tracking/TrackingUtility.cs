using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;
using Engine;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.Services.Tracking;

/// <summary>Marks a property for tracking and sets its key.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class TrackingPropertyAttribute(string trackingPropertyName = "") : Attribute
{
    public enum EnumHandling { AsString, AsBackingField }

    /// <summary>The key; if it is empty, the name of the property is used.</summary>
    public string TrackingPropertyName => trackingPropertyName;
    public EnumHandling Handling { get; init; }
}

public static class TrackingUtility
{
    [OutlivesRun("it holds nothing but what types are made of")]
    private static readonly ConcurrentDictionary<Type, (PropertyInfo Property, TrackingPropertyAttribute Mark)[]> marked = [];

    /// <summary>Returns the marked properties as plain values, without those that are null.</summary>
    public static Dictionary<string, object?> GetTrackingData(object obj)
    {
        var data = new Dictionary<string, object?>();
        foreach (var (property, mark) in marked.GetOrAdd(obj.GetType(), MarkedIn))
            if (property.GetValue(obj) is { } value)
                data[mark.TrackingPropertyName.Length > 0 ? mark.TrackingPropertyName : property.Name] = Convert(value, mark.Handling);
        return data;
    }

    /// <summary>Returns the kind of the step as it is named in the statistics.</summary>
    public static string GetStepType(TimelineStep? currentStep) => currentStep switch
    {
        CustomBiStep custom => nameof(CustomBiStep) + (custom.IsLastInCurrentTimeline ? "_Last" : ""),
        QbxfStep => nameof(QbxfStep),
        MediaStep media => $"{nameof(MediaStep)}_{media.StoryItem.Type}",
        MultiBuildOverviewStep => nameof(MultiBuildOverviewStep),
        _ => throw new ArgumentOutOfRangeException(nameof(currentStep)),
    };

    private static (PropertyInfo, TrackingPropertyAttribute)[] MarkedIn(Type type) =>
        [.. from property in type.GetProperties() let mark = property.GetCustomAttribute<TrackingPropertyAttribute>() where mark is not null
            select (property, mark)];

    private static object? Convert(object value, TrackingPropertyAttribute.EnumHandling handling) => value switch
    {
        Enum named => handling == TrackingPropertyAttribute.EnumHandling.AsBackingField
            ? System.Convert.ToInt64(named, CultureInfo.InvariantCulture)
            : named.ToString(),
        string => value,
        Array { Length: 0 } => null,
        Array array when IsPlain(array.GetType().GetElementType()!) => array,
        Array array => array.Cast<object?>().Select(static one => one is null ? null : Convert(one, default)).ToArray(),
        _ => IsPlain(value.GetType()) ? value : GetTrackingData(value),
    };

    private static bool IsPlain(Type type) => type.IsPrimitive || type == typeof(string);
}
