using System.Numerics;
using Engine.Maths;
using Engine.Pictures;
using Foundation.Events;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Themes;

namespace InstructionsPlatform.Chrome.LoadingScreen;

/// <summary>Covers the whole screen while a set loads. The back button always works.</summary>
public interface ILoadingScreenControl : IControl
{
    /// <summary>Shows the combined progress of all sources, and follows it until the screen is hidden.</summary>
    void ShowLoading(params IReadOnlyList<SubscribableProgress<float>> sources);
    void Hide();

    /// <summary>
    /// Moves the picture in from where it was tapped. The task completes when it has arrived, and is cancelled with the token.
    /// </summary>
    /// <param name="imageSize">The size of the picture at its start, in pixels.</param>
    /// <param name="startPosition">The middle of the picture at its start, in screen pixels.</param>
    Task ShowAnimatedLoadingScreen(SubscribableProgress<float> source, Sprite pathPicture, Vector2 imageSize, Vector2 startPosition,
        CancellationToken cancellationToken);

    /// <summary>Moves the picture back to the given position. The task completes when the screen has gone.</summary>
    Task CancelAnimatedLoad(Vector2 targetPosition);

    /// <summary>Completes when the content behind the screen may start; the screen stays a little longer and then fades.</summary>
    Task HideAnimated();
    void SetLoadingBarColors(Color full, Color empty);

    /// <summary>Sets the background for screens without a picture.</summary>
    void SetBackgroundColor(Color color);
    void SetBackgroundImage(Sprite? picture);

    /// <summary>Sets the picture of the product that will be built.</summary>
    void SetProductImage(Sprite? picture);

    /// <summary>Sets the theme of the back button.</summary>
    void SetFranchiseData(FranchiseData theme);
}

/// <summary>The user has pressed the back button of the loading screen.</summary>
public sealed class LoadingScreenBackButtonClickedEventArgument : EventArgument;

internal sealed class LoadingScreenAgent() : Agent<ILoadingScreenControl>(static made =>
    new LoadingScreenControl(made.Presentation<LoadingScreenPresentation>(), new(), made.Parent, made.Service<Services.IAudioManager>()));
