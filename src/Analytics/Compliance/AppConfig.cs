namespace Analytics.Compliance;

/// <summary>What may be done in the user's country.</summary>
public readonly record struct AppConfig(bool TrackingAllowed);
