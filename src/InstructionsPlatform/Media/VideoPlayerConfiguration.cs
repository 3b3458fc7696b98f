using Engine.Maths;
using Engine.Pictures;

namespace InstructionsPlatform.Media;

/// <summary>One film with the controls that the builder gets.</summary>
public sealed record VideoPlayerConfiguration
{
    public string? ContentPath { get; init; }
    public string ContentName { get; init; } = "";
    public bool ShowName { get; init; }

    /// <summary>The picture that is shown until the film's first frame.</summary>
    public AnyTexture? Cover { get; init; }
    public string? CoverUrl { get; init; }
    public bool AutoPlay { get; init; } = true;
    public bool Loop { get; init; }

    /// <summary>The language of the subtitles and the sound; if it is empty, the app's language.</summary>
    public string Locale { get; init; } = "";

    /// <summary>Whether the film fills the screen and is cropped at the edges.</summary>
    public bool AspectFill { get; init; } = true;
    public bool AnimateIn { get; init; } = true;
    public Color BackgroundColor { get; init; } = Color.Black;
    public Color ProgressBarColor { get; init; } = Color.Hex("FCD901");
    public Color SubtitleColor { get; init; } = Color.White;
    public bool ShowMuteButton { get; init; } = true;
    public bool ShowCloseButton { get; init; } = true;
    public bool ShowSubtitleButton { get; init; } = true;
    public bool ShowProgressBar { get; init; } = true;
    public bool VideoCanBePaused { get; init; } = true;

    /// <summary>Whether the film is shown inside the building instructions, which have their own buttons around it.</summary>
    public bool InStep { get; init; }
}
