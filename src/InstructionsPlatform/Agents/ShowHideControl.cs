namespace InstructionsPlatform.Agents;

/// <summary>An agent that is shown and hidden together with its presentation.</summary>
public abstract class ShowHideControl<TPresentation, TAbstraction>(TPresentation presentation, TAbstraction abstraction, IMediator? parent)
    : Control<TPresentation, TAbstraction>(presentation, abstraction, parent), IShowHideControl
    where TPresentation : Presentation
    where TAbstraction : Abstraction
{
    public void Show(Action? onComplete = null) => Presentation.Show(onComplete);
    public void Hide(Action? onComplete = null) => Presentation.Hide(onComplete);

    public void ShowImmediate(Action? onComplete = null)
    {
        Presentation.ShowImmediate();
        onComplete?.Invoke();
    }

    public void HideImmediate(Action? onComplete = null)
    {
        Presentation.HideImmediate();
        onComplete?.Invoke();
    }
}
