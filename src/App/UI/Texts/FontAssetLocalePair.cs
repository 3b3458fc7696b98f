using Engine.Pictures;

namespace App.UI.Texts;

/// <summary>The font in which a language is written; the locale as in ja_JP.</summary>
public sealed record FontAssetLocalePair(string FullLocale, Font FontAsset);
