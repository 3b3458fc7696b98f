using System.Collections;
using System.Collections.Frozen;
using System.Collections.Immutable;
using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.CompilerServices;
using Engine;

/// <summary>
/// Every run of the engine starts with the same static state. A type clears its static fields itself, in the method that its
/// static constructor adds to <see cref="StaticState.Cleared"/>; this test finds the static fields that no such method clears.
/// </summary>
public class ClearedTests
{
    private const BindingFlags Own = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    [Fact]
    public void Every_type_clears_what_it_keeps_in_static_fields()
    {
        var project = typeof(ClearedTests).Assembly.GetName().Name!.Replace(".Tests", "");
        var tested = Assembly.Load(project == "Journeys" ? "Desktop" : project);
        var forgotten = (from type in tested.GetTypes()
                         where !type.IsDefined(typeof(CompilerGeneratedAttribute)) && !type.IsDefined(typeof(OutlivesRunAttribute))
                         let kept = type.GetFields(Own).Where(CanChange).ToArray()
                         where kept.Length > 0
                         let cleared = ClearedBy(type)
                         from field in kept
                         where !cleared.Contains(field)
                         select $"{type.FullName}.{field.Name}").ToArray();
        Assert.True(forgotten.Length == 0, "Nobody clears these when a run ends:\n" + string.Join('\n', forgotten));
    }

    private static bool CanChange(FieldInfo field)
    {
        if (field.IsLiteral || field.IsDefined(typeof(ThreadStaticAttribute)) || field.Name.StartsWith("<>", StringComparison.Ordinal))
            return false;
        if (field.IsInitOnly && !Grows(field.FieldType)) return false;
        // Of a property or an event, reflection only finds the backing field.
        var name = field.Name.StartsWith('<') ? field.Name[1..field.Name.IndexOf('>')] : field.Name;
        return !field.DeclaringType!.GetMember(name, Own).Any(member => member.IsDefined(typeof(OutlivesRunAttribute)));
    }

    private static bool Grows(Type type) => type is { IsArray: false, IsInterface: false } && type.IsAssignableTo(typeof(ICollection))
        && type.Namespace != typeof(ImmutableArray).Namespace && type.Namespace != typeof(FrozenSet).Namespace;

    /// <summary>
    /// The fields used in the methods that the static constructor registers, and in those methods of the type that they call.
    /// </summary>
    private static HashSet<FieldInfo> ClearedBy(Type type)
    {
        var (fields, seen) = (new HashSet<FieldInfo>(), new HashSet<MethodBase>());
        var before = (FieldInfo?)null;
        foreach (var (code, member) in type.TypeInitializer is { } first ? Named(first) : [])
        {
            // A collection may also register its own Clear method.
            if (code == OpCodes.Ldftn && before?.DeclaringType == type) fields.Add(before!);
            else if (code == OpCodes.Ldftn) Follow((MethodBase)member);
            before = code == OpCodes.Ldsfld ? (FieldInfo)member : null;
        }
        return fields;

        void Follow(MethodBase method)
        {
            if (method.Module != type.Module || !seen.Add(method)) return;
            foreach (var (_, member) in Named(method))
            {
                if (member is FieldInfo field) fields.Add(field);
                else if (member is MethodBase called && (called.DeclaringType == type || called.DeclaringType!.DeclaringType == type))
                    Follow(called);
            }
        }
    }

    private static IEnumerable<(OpCode Code, MemberInfo Member)> Named(MethodBase method)
    {
        if (method.GetMethodBody()?.GetILAsByteArray() is not { } code) yield break;
        for (var at = 0; at < code.Length - 4; at++)
        {
            OpCode? found = code[at] switch
            {
                0x28 => OpCodes.Call,
                0x7E => OpCodes.Ldsfld,
                0x7F => OpCodes.Ldsflda,
                0x80 => OpCodes.Stsfld,
                0x06 or 0x07 when at > 0 && code[at - 1] == 0xFE => OpCodes.Ldftn,
                _ => null,
            };
            if (found is not { } sure || Member(BitConverter.ToInt32(code, at + 1)) is not { } member) continue;
            yield return (sure, member);
            at += 4;
        }

        MemberInfo? Member(int token)
        {
            // Only tokens of fields and methods can be resolved; other operands merely look like tokens.
            if (token >> 24 is not (0x04 or 0x06 or 0x0A or 0x2B)) return null;
            try { return method.Module.ResolveMember(token, method.DeclaringType?.GetGenericArguments(), null); }
            catch (ArgumentException) { return null; }
        }
    }
}
