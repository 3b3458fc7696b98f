namespace App.Play;

/// <summary>Starts a level as soon as a figure begins to play, while the screen that is shown allows it.</summary>
public interface IPlayLauncher
{
    void Activate();

    /// <summary>With this context instead of the usual one; the portal is the one that was scanned last.</summary>
    void Activate(PlayLoopContext playLoopContextOverride);
    void Deactivate();

    /// <summary>Starts without a figure.</summary>
    void StartPlay();
}
