namespace App.Play;

/// <summary>The user's progress in the game.</summary>
public interface IGameModel
{
    /// <summary>Hands out the two calls by which an observer joins and leaves.</summary>
    void InitObserver(ref Action<IGameView>? addObserverCallback, ref Action<IGameView>? removeObserverCallback);
}

/// <summary>Observes the progress: told once when it joins, then at every change.</summary>
public interface IGameView
{
    void UpdateModel(IGameModel model);
}
