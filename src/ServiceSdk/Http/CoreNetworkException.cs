namespace ServiceSdk.Http;

/// <summary>No answer came, or none that could be taken.</summary>
public sealed class CoreNetworkException(string message) : Exception(message);
