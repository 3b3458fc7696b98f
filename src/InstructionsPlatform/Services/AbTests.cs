namespace InstructionsPlatform.Services;

/// <summary>Assigns builders to the variants of a test.</summary>
public interface IAbTestFramework
{
    public enum TestType { None = -1, A, B }
}

/// <summary>Used when no test is running.</summary>
public sealed class NoAbTestFramework : IAbTestFramework
{
    public IAbTestFramework.TestType GetTestType(string title, string locale) => IAbTestFramework.TestType.None;
    public string[] GetTestLocales(string title) => [];
    public void TriggerActionTrackingEvent(string title, string pickedOption, string details, string locale) { }
    public void TriggerExposureTrackingEvent(string title, string details, string locale) { }
}

// Contracts of the test framework. They have no members because no test is running yet.
public interface IAbTestTrackingHandler;
public interface IAbTestSerializationHandler;
public interface IRandom;

/// <summary>One test of the configuration.</summary>
public sealed record AbTestConfig;

/// <summary>Two configurations are equal only if they share the same array.</summary>
public sealed record AbTestFrameworkConfig(AbTestConfig[] AbTests);

public sealed record AbTestFramework(
    AbTestFrameworkConfig Config, IAbTestTrackingHandler TrackingHandler, IAbTestSerializationHandler SerializationHandler, IRandom Random)
    : IAbTestFramework;

public sealed class AbTestPrefsSerializationHandler : IAbTestSerializationHandler;

public sealed class RandomWrapper : IRandom;
