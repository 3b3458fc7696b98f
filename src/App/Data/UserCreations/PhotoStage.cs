namespace App.Data.UserCreations;

/// <summary>How far a creation's photo is on its way to the community.</summary>
public enum PhotoStage
{
    /// <summary>Nobody has wished to share it.</summary>
    Private,

    /// <summary>It waits until it can be sent.</summary>
    Waiting,

    /// <summary>It was sent, and the service has not confirmed it.</summary>
    Sent,
    Shared,
}
