using System.Numerics;
using Engine.Maths;
using Engine.Pictures;
using Foundation.Events;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Chrome.LoadingScreen;

/// <summary>Covers everything while a set loads, and always lets the user go back.</summary>
public interface ILoadingScreenControl : IControl
{
    /// <summary>Shows how far all sources are together. What they report later than this is shown, too, until it is hidden.</summary>
    void ShowLoading(params IReadOnlyList<SubscribableProgress<float>> sources);
    void Hide();

    /// <summary>
    /// Lets the picture fly in from where it was tapped, and answers when it has arrived; cancelled, if the token is.
    /// </summary>
    /// <param name="imageSize">As it is shown there, in pixels.</param>
    /// <param name="startPosition">Its middle, in pixels of the screen.</param>
    Task ShowAnimatedLoadingScreen(SubscribableProgress<float> source, Sprite pathPicture, Vector2 imageSize, Vector2 startPosition, CancellationToken cancellationToken);

    /// <summary>Lets it fly back there, and answers when the screen has gone.</summary>
    Task CancelAnimatedLoad(Vector2 targetPosition);

    /// <summary>Answers when what lies behind may begin; the screen then stays a little and fades.</summary>
    Task HideAnimated();
    void SetLoadingBarColors(Color full, Color empty);

    /// <summary>Where there is no picture.</summary>
    void SetBackgroundColor(Color color);
    void SetBackgroundImage(Sprite? picture);

    /// <summary>What is going to be built.</summary>
    void SetProductImage(Sprite? picture);

    /// <summary>The back button's theme.</summary>
    void SetFranchiseData(FranchiseData theme);
}

/// <summary>The user does not want to wait any longer.</summary>
public sealed class LoadingScreenBackButtonClickedEventArgument : EventArgument;

internal sealed class LoadingScreenAgent() : Agent<ILoadingScreenControl>(static made =>
    new LoadingScreenControl(made.Presentation<LoadingScreenPresentation>(), new(), made.Parent, made.Service<Services.IAudioManager>()));
