using Engine.Maths;
using Engine.Pictures;

namespace InstructionsPlatform.Media;

/// <summary>One film, and what the builder may do with it.</summary>
public sealed record VideoPlayerConfiguration
{
    public string? ContentPath { get; init; }
    public string ContentName { get; init; } = "";
    public bool ShowName { get; init; }

    /// <summary>Shown until the first picture comes.</summary>
    public AnyTexture? Cover { get; init; }
    public string? CoverUrl { get; init; }
    public bool AutoPlay { get; init; } = true;
    public bool Loop { get; init; }

    /// <summary>Chooses the subtitles and the sound; the app's language, if empty.</summary>
    public string Locale { get; init; } = "";

    /// <summary>Fills the screen, and loses what lies outside.</summary>
    public bool AspectFill { get; init; } = true;
    public bool AnimateIn { get; init; } = true;
    public Color BackgroundColor { get; init; } = Color.Black;
    public bool ShowMuteButton { get; init; } = true;
    public bool ShowCloseButton { get; init; } = true;
    public bool ShowSubtitleButton { get; init; } = true;
    public bool ShowProgressBar { get; init; } = true;
    public bool VideoCanBePaused { get; init; } = true;

    /// <summary>Inside the building instructions, which have buttons of their own around it.</summary>
    public bool InStep { get; init; }
}
