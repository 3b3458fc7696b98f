namespace InstructionsLibrary.Cloning;

/// <summary>A deep copy shares objects of this class instead of copying them.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class NeverCloneAttribute : Attribute;
