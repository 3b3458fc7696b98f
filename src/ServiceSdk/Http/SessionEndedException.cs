namespace ServiceSdk.Http;

/// <summary>The user in whose name a request was made has signed out, so nobody waits for its answer any more.</summary>
public sealed class SessionEndedException() : Exception("The user has signed out or in since.");
