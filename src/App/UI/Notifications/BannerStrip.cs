using Engine.Objects;

namespace App.UI.Notifications;

/// <summary>
/// Marks the strip of a page on which no button lies, if its upper edge is full of them. The banner that comes by itself stands there.
/// </summary>
public sealed class BannerStrip : PageMark
{
    internal static BannerStrip? InFront => Scenes.FindAll<BannerStrip>().Find(static strip => strip.IsInFront);
}
