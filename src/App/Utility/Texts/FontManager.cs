using Engine.Objects;
using Engine.Pictures;
using Foundation.Logging;
using ServiceSdk.Localization;

namespace App.Utility.Texts;

/// <summary>
/// All texts use one general font. Missing characters are looked up in the fonts of the languages, beginning with the selected one:
/// Chinese, Japanese and Korean share characters, but draw them differently.
/// </summary>
[Template]
public sealed class FontManager
{
    private readonly IMoskLogger logger = new MoskLogger<FontManager>();
    private readonly Font general;
    private readonly FontAssetLocalePair[] fontAssetLocalePair;

    /// <param name="general">The font of all texts.</param>
    /// <param name="pairs">The languages with their own font; earlier ones are searched first.</param>
    public FontManager(Font general, params FontAssetLocalePair[] pairs)
    {
        if (pairs.Any(pair => string.IsNullOrWhiteSpace(pair.FullLocale)))
            throw new ArgumentException("Locale is not setup correctly.", nameof(pairs));
        (this.general, fontAssetLocalePair) = (general, pairs);
    }

    /// <summary>Call it when the user has selected another language.</summary>
    public void UpdateFallbackFontAssets(Locale locale)
    {
        general.Fallbacks = GetFallback(locale);
        logger.Debug($"Updated fallback Font Assets. Fallback: {string.Join(", ", general.Fallbacks)}.");
    }

    /// <summary>The language's own font, or the general one.</summary>
    public Font GetFontAsset(Locale locale) =>
        Array.Find(fontAssetLocalePair, pair => pair.FullLocale == locale.FullLocale)?.FontAsset ?? general;

    public IReadOnlyList<Font> GetFallback(Locale locale)
    {
        var first = GetFontAsset(locale);
        return first == general ? StandardFallback() : [first, .. StandardFallback().Where(font => font != first)];
    }

    public IReadOnlyList<Font> StandardFallback() => [.. fontAssetLocalePair.Select(pair => pair.FontAsset)];

    private static FontManager Make() => new(Font.Standard,
        new("ja_JP", new("Noto Sans CJK JP")), new("ko_KR", new("Noto Sans CJK KR")), new("zh_CN", new("Noto Sans CJK SC")));
}
