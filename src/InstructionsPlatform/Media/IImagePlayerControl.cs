using Engine.Pictures;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Media;

/// <summary>Shows a picture of the story, which fingers may enlarge.</summary>
public interface IImagePlayerControl : IControl
{
    void Show(ImagePlayerConfiguration configuration);
    void Hide();
}

/// <param name="Content">Comes before the path.</param>
public sealed record ImagePlayerConfiguration(string? ContentPath, string? ContentName = null, bool ShowName = false, AnyTexture? Content = null);
