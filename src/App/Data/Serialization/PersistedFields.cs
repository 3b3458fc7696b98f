using System.Reflection;
using App.Data.UserData;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace App.Data.Serialization;

/// <summary>
/// Defines the format of the user's files: public fields and all members with a <see cref="JsonPropertyAttribute"/> are
/// written in the order of their declaration; for this, a class must use either only fields or only properties. Null is never
/// written: texts and lists are empty instead, and records have their initial values.
/// </summary>
internal sealed class PersistedFields : DefaultContractResolver
{
    private const BindingFlags OwnMembers = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic
        | BindingFlags.DeclaredOnly;

    public static readonly JsonSerializerSettings Settings = new()
    {
        ContractResolver = new PersistedFields(),
        Formatting = Formatting.Indented,
        ConstructorHandling = ConstructorHandling.AllowNonPublicDefaultConstructor,
        NullValueHandling = NullValueHandling.Ignore,
        ObjectCreationHandling = ObjectCreationHandling.Replace,
        DateParseHandling = DateParseHandling.None, // times are texts and stay as written
        CheckAdditionalContent = true,
    };

    protected override List<MemberInfo> GetSerializableMembers(Type objectType)
    {
        var inherited = objectType.BaseType is { } parent && parent != typeof(object) ? GetSerializableMembers(parent) : [];
        return [.. inherited, .. objectType.GetMembers(OwnMembers)
            .Where(member => member is FieldInfo { IsPublic: true } || member.IsDefined(typeof(JsonPropertyAttribute)))
            .OrderBy(member => member.MetadataToken)];
    }

    /// <summary>
    /// Writes the fields of all rooms side by side into one object. Fields without an explicit order follow those that have
    /// always been in the file.
    /// </summary>
    protected override IList<JsonProperty> CreateProperties(Type type, MemberSerialization memberSerialization)
    {
        var own = base.CreateProperties(type, memberSerialization);
        if (type != typeof(UserStateStore)) return own;
        foreach (var part in UserStateStore.PartTypes)
            foreach (var property in base.CreateProperties(part, memberSerialization))
            {
                var (values, isWritten) = (property.ValueProvider!, property.ShouldSerialize);
                property.ValueProvider = new InPart(part, values);
                if (isWritten is not null) property.ShouldSerialize = store => isWritten(((UserStateStore)store).Get(part));
                own.Add(property);
            }
        return [.. own.OrderBy(property => property.Order ?? int.MaxValue)];
    }

    protected override JsonProperty CreateProperty(MemberInfo member, MemberSerialization memberSerialization)
    {
        var property = base.CreateProperty(member, MemberSerialization.Fields);
        if (property is { PropertyType: { IsValueType: false } type, ValueProvider: { } values })
            property.ValueProvider = new NeverAbsent(values, type);
        return property;
    }

    private sealed class InPart(Type part, IValueProvider values) : IValueProvider
    {
        public void SetValue(object target, object? value) => values.SetValue(((UserStateStore)target).Get(part), value);
        public object? GetValue(object target) => values.GetValue(((UserStateStore)target).Get(part));
    }

    private sealed class NeverAbsent(IValueProvider values, Type type) : IValueProvider
    {
        public void SetValue(object target, object? value) => values.SetValue(target, value);

        public object GetValue(object target) => values.GetValue(target) ?? (
            type == typeof(string) ? "" :
            type.IsArray ? Array.CreateInstance(type.GetElementType()!, 0) :
            Activator.CreateInstance(type, nonPublic: true)!);
    }
}
