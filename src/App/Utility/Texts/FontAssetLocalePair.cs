using Engine.Pictures;

namespace App.Utility.Texts;

/// <summary>The font for a language; the locale has the form ja_JP.</summary>
public sealed record FontAssetLocalePair(string FullLocale, Font FontAsset);
