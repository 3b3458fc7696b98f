using System.Runtime.Serialization;
using Engine;
using Newtonsoft.Json;

namespace UiTools.TweenSequencer;

/// <summary>A class that is stored by its name. Only the program's own classes are resolved.</summary>
[JsonObject(MemberSerialization.OptIn)]
public sealed class UType : IEquatable<UType>
{
    [JsonProperty] private string classRef = "";
    private Type? type;

    public UType(Type? type) => Type = type;

    [JsonConstructor]
    private UType() { }

    public Type? Type
    {
        get => type;
        set
        {
            if (value is { IsClass: false }) throw new ArgumentException($"'{value.FullName}' is not a class type.", nameof(value));
            (type, classRef) = (value, GetClassRef(value));
        }
    }

    /// <summary>Full name and assembly; empty for null.</summary>
    public static string GetClassRef(Type? type) => type is null ? "" : $"{type.FullName}, {type.Assembly.GetName().Name}";

    public static implicit operator Type?(UType? reference) => reference?.type;
    public static implicit operator UType(Type? type) => new(type);

    public bool Equals(UType? other) => other is not null && type == other.type;
    public override bool Equals(object? obj) => Equals(obj as UType);
    public override int GetHashCode() => type?.GetHashCode() ?? 0;
    public override string ToString() => type?.FullName ?? "(None)";

    [OnDeserialized]
    private void FindAgain(StreamingContext context)
    {
        type = classRef.Length == 0 ? null : HouseTypes.All.FirstOrDefault(one => one.IsClass && GetClassRef(one) == classRef);
        if (type is null && classRef.Length > 0) EngineLog.Warning($"'{classRef}' was referenced but class type was not found.");
    }
}
