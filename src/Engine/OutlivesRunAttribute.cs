namespace Engine;

/// <summary>
/// Marks a static field, or all of a type's, that keep their value from run to run, and says why that does no harm. All others are cleared by
/// their type when <see cref="EngineRun.Cleared"/> asks for it; a test finds those that are forgotten.
/// </summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Event)]
public sealed class OutlivesRunAttribute(string why) : Attribute
{
    public string Why => why;
}
