using Engine.Pictures;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Media;

/// <summary>Shows a picture of the story, which the user can zoom.</summary>
public interface IImagePlayerControl : IControl
{
    void Show(ImagePlayerConfiguration configuration);
    void Hide();
}

/// <param name="Content">The picture to show; if it is set, the path is ignored.</param>
public sealed record ImagePlayerConfiguration(string? ContentPath, string? ContentName = null, bool ShowName = false,
    AnyTexture? Content = null);
