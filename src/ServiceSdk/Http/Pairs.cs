namespace ServiceSdk.Http;

/// <summary>Names and values in the order in which they were added: new() { ["format"] = "json" }.</summary>
public sealed class Pairs : OrderedDictionary<string, string>;
