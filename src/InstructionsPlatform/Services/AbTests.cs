namespace InstructionsPlatform.Services;

/// <summary>Decides which of two variants a builder sees.</summary>
public interface IAbTestFramework
{
    public enum TestType { None = -1, A, B }
}

/// <summary>Where no test runs.</summary>
public sealed class NoAbTestFramework : IAbTestFramework
{
    public IAbTestFramework.TestType GetTestType(string title, string locale) => IAbTestFramework.TestType.None;
    public string[] GetTestLocales(string title) => [];
    public void TriggerActionTrackingEvent(string title, string pickedOption, string details, string locale) { }
    public void TriggerExposureTrackingEvent(string title, string details, string locale) { }
}

// The contracts that a framework is built on. No test runs yet, so they ask for nothing.
public interface IAbTestTrackingHandler;
public interface IAbTestSerializationHandler;
public interface IRandom;

/// <summary>One test of the configuration.</summary>
public sealed record AbTestConfig;

/// <summary>Two are equal only if they hold the very same array.</summary>
public sealed record AbTestFrameworkConfig(AbTestConfig[] AbTests);

public sealed record AbTestFramework(
    AbTestFrameworkConfig Config, IAbTestTrackingHandler TrackingHandler, IAbTestSerializationHandler SerializationHandler, IRandom Random) : IAbTestFramework;

public sealed class AbTestPrefsSerializationHandler : IAbTestSerializationHandler;

public sealed class RandomWrapper : IRandom;
