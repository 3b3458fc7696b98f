using App.Utility;

namespace App.UI.Navigation.Screens.Settings;

/// <summary>A text that the law, or good manners, want to be readable in the app.</summary>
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

/// <summary>Names, each with what it stands for.</summary>
public sealed record BodyKeysWithDescription(params IReadOnlyList<BodyKeyWithDescription> Entries) : BodyKeyAbstract
{
    public override string GetText() => string.Concat(Entries.Select(static entry =>
        $"<b>{entry.BodyKey.Localize(allowLinebreak: true)}</b> - {entry.BodyDescriptionKey.Localize(allowLinebreak: true)}\n\n"));
}
