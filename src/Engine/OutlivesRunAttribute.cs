namespace Engine;

/// <summary>
/// Marks a static field, or all static fields of a type, that keep their value from run to run, and states why this does no harm. All
/// others must be reset when <see cref="StaticState.Cleared"/> is raised; a test finds those that are not.
/// </summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Event)]
public sealed class OutlivesRunAttribute(string why) : Attribute
{
    public string Why => why;
}
