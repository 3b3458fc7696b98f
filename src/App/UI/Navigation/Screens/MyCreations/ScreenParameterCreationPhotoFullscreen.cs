using App.Play;
using Engine.Pictures;

namespace App.UI.Navigation.Screens.MyCreations;

/// <summary>Shows a creation's photo as large as it can be.</summary>
public sealed class ScreenParameterCreationPhotoFullscreen : ScreenParameter
{
    /// <summary>Belongs to whoever opens the screen.</summary>
    public AnyTexture? Texture { get; set; }

    /// <summary>From a page of a creation; it says itself which levels may begin.</summary>
    public bool IsFromRemoteContent { get; set; }
    public UiScreenType ReturnScreenType { get; set; }
    public PlayLoopContext PlayLoopContext { get; set; }
    public bool IsEditable { get; set; }

    /// <summary>Handed back to the page of a creation.</summary>
    public ScreenParameterUserCreation? ScreenParameterUserCreation { get; set; }
}
