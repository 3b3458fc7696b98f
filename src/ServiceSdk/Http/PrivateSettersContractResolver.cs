using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace ServiceSdk.Http;

/// <summary>Fills properties whose setters are not public, so that what a service has answered stays as it is.</summary>
public sealed class PrivateSettersContractResolver : DefaultContractResolver
{
    /// <summary>How all the service's documents are read and written. Times stay the texts that they are.</summary>
    public static JsonSerializerSettings Settings { get; } = new()
    {
        ContractResolver = new PrivateSettersContractResolver(),
        DateParseHandling = DateParseHandling.None,
        ObjectCreationHandling = ObjectCreationHandling.Replace, // a list's default does not mix with what is read
        MaxDepth = 64,
    };

    protected override JsonProperty CreateProperty(MemberInfo member, MemberSerialization memberSerialization)
    {
        var property = base.CreateProperty(member, memberSerialization);
        if (!property.Writable && member is PropertyInfo { SetMethod: not null }) property.Writable = true;
        return property;
    }
}
