using App.Play;
using App.UI.Navigation.Screens;
using Engine.Pictures;

namespace App.Creations.Own;

/// <summary>Opens a creation's photo in full screen.</summary>
public sealed class ScreenParameterCreationPhotoFullscreen : ScreenParameter
{
    /// <summary>Owned by the screen that opens this one.</summary>
    public AnyTexture? Texture { get; set; }

    /// <summary>Whether the page of a creation has opened the photo. That page decides itself which levels can start.</summary>
    public bool IsFromRemoteContent { get; set; }
    public UiScreenType ReturnScreenType { get; set; }
    public PlayLoopContext PlayLoopContext { get; set; }
    public bool IsEditable { get; set; }

    /// <summary>Returned to the page of the creation.</summary>
    public ScreenParameterUserCreation? ScreenParameterUserCreation { get; set; }
}
