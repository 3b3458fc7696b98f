using App.Utility;

namespace App.Settings;

/// <summary>A text that must be readable in the app for legal reasons, or out of courtesy.</summary>
public sealed record Policy(string TitleKey, BodyKeyAbstract BodyKey);

public abstract record BodyKeyAbstract
{
    public abstract string GetText();
}

public sealed record BodyKeySimple(string BodyKey) : BodyKeyAbstract
{
    public override string GetText() => BodyKey.Localize(allowLinebreak: true);
}

public readonly record struct BodyKeyWithDescription(string BodyKey, string BodyDescriptionKey);

/// <summary>A list of names, each with its description.</summary>
public sealed record BodyKeysWithDescription(params IReadOnlyList<BodyKeyWithDescription> Entries) : BodyKeyAbstract
{
    public override string GetText() => string.Concat(Entries.Select(static entry =>
        $"<b>{entry.BodyKey.Localize(allowLinebreak: true)}</b> - {entry.BodyDescriptionKey.Localize(allowLinebreak: true)}\n\n"));
}
