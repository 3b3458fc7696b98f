/*
 * Turns an object with marked members into a dictionary of plain values, which
 * ReflectedTrackingContext uses for its data. GetTrackingData finds the marked members of the
 * object's type through MarkedIn, reads each and passes the value to Convert. Convert calls
 * GetTrackingData again for nested objects, so these become dictionaries within the dictionary.
 * The search by reflection is cached for each type in a concurrent dictionary shared by all
 * callers. GetStepType stands apart and only names the kind of a step.
 */
using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;
using Engine;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.Tracking;

/// <summary>Marks a property or field for tracking and sets its key.</summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field)]
public sealed class TrackingPropertyAttribute(string trackingPropertyName = "") : Attribute
{
    /// <summary>
    /// AsString is the default value, so it applies to marks that set no Handling and to enums
    /// inside arrays.
    /// </summary>
    public enum EnumHandling { AsString, AsBackingField }

    /// <summary>The key; if it is empty, the member's name is used.</summary>
    public string TrackingPropertyName => trackingPropertyName;
    public EnumHandling Handling { get; init; }
}

public static class TrackingUtility
{
    [OutlivesRun("it holds nothing but what types are made of")]
    private static readonly ConcurrentDictionary<Type, (MemberInfo Member, TrackingPropertyAttribute Mark)[]> marked = [];

    /// <summary>Returns the marked members as plain values, without those that are null.</summary>
    public static Dictionary<string, object?> GetTrackingData(object obj)
    {
        // The null check below looks at the member's own value. Convert can still return null for
        // an empty array, and then the key is kept with null.
        var data = new Dictionary<string, object?>();
        foreach (var (member, mark) in marked.GetOrAdd(obj.GetType(), MarkedIn))
            if ((member is PropertyInfo property ? property.GetValue(obj) : ((FieldInfo)member).GetValue(obj)) is { } value)
                data[mark.TrackingPropertyName.Length > 0 ? mark.TrackingPropertyName : member.Name] = Convert(value, mark.Handling);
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

    /// <summary>Finds private members too, also those of base classes, which the type itself does not list.</summary>
    private static (MemberInfo, TrackingPropertyAttribute)[] MarkedIn(Type type)
    {
        // DeclaredOnly limits each pass to one class, so the walk up the base classes meets no
        // member twice.
        const BindingFlags own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        // Members of the derived class come before those of its bases. If two share a key, the
        // base's value is written last and remains, unless it is null.
        var found = new List<(MemberInfo, TrackingPropertyAttribute)>();
        for (var level = type; level is not null; level = level.BaseType)
            foreach (var member in level.GetMembers(own))
                if (member.GetCustomAttribute<TrackingPropertyAttribute>(inherit: false) is { } mark) found.Add((member, mark));
        return [.. found];
    }

    /// <summary>
    /// The order of the cases matters: enums are handled first, and an empty array is caught before
    /// its element type is examined. An int array is passed on as it is, while an array of enums
    /// becomes an array of their names. Other objects are reduced to their marked members.
    /// </summary>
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

    /// <summary>
    /// Primitive types are the booleans, characters, integers and floating-point numbers of the
    /// runtime. Enums do not count, which is why Convert treats them separately.
    /// </summary>
    private static bool IsPlain(Type type) => type.IsPrimitive || type == typeof(string);
}
