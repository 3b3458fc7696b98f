using System.Diagnostics.CodeAnalysis;

namespace Engine;

/// <summary>An object that can be destroyed while references to it still exist.</summary>
public interface IMortal
{
    bool IsGone { get; }
}

public static class Existence
{
    /// <summary>Whether a reference can be used: false for null and for destroyed objects.</summary>
    public static bool Exists([NotNullWhen(true)] this IMortal? thing) => thing is { IsGone: false };
}
