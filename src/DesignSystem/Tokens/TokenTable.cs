using System.Runtime.CompilerServices;

namespace DesignSystem.Tokens;

internal static class TokenTable
{
    /// <summary>Maps each member of the enumeration to the value at the same position.</summary>
    public static IReadOnlyDictionary<TToken, TValue> Of<TToken, TValue>(params ReadOnlySpan<TValue> values) where TToken : struct, Enum
    {
        var table = new Dictionary<TToken, TValue>(values.Length);
        for (var i = 0; i < values.Length; i++) table[Unsafe.As<int, TToken>(ref i)] = values[i];
        return table;
    }
}
