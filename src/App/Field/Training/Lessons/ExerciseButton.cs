using App.Atlases;
using App.Sets;
using App.UI;
using Engine;
using Engine.Controls;
using Engine.Motion;
using Engine.Objects;

namespace App.Field.Training.Lessons;

/// <summary>An exercise on its set's page, with a picture and a check mark if it is completed.</summary>
public class ExerciseButton : Component
{
    private const double CompleteAnimationDelay = 0.5, CompleteAnimationDuration = 0.5;
    private Tween? shaking;
    private bool isNewlyCompleted;

    [field: Designed] public Button Button { get; set; } = null!;
    [field: Designed] public Picture ThumbnailIcon { get; set; } = null!;
    [field: Designed] public SceneObject CheckMark { get; set; } = null!;
    [field: Designed] public GetStartedView GetStarted { get; set; } = null!;

    public ExerciseVisit Visit { get; private set; } = null!;
    public bool IsCompleted => CheckMark.Active;

    /// <summary>Whether the picture has been loaded, or there is none.</summary>
    public bool IsReady { get; private set; }

    /// <summary>Whether a ring marks it as what comes next.</summary>
    public bool IsMarked { set => Button.Face!.Ring = value ? 4 : 0; }

    protected AtlasManagementSystem AtlasManagementSystem { get; private set; } = null!;

    public void InjectDependencies(AtlasManagementSystem atlasManagementSystem) => AtlasManagementSystem = atlasManagementSystem;

    /// <param name="action">Null if the button itself defines what it opens.</param>
    public void SetUpButton(ExerciseVisit visit, Action? action)
    {
        Visit = visit;
        Object.Name = visit.ExerciseData.DeepLinkingId is { Length: > 0 } name ? name : $"{visit.ExerciseData.exerciseUid}";
        Button.SetClick(action);
        SetUp();
        if (visit.ExerciseData.IconAddress is { Length: > 0 } icon) AtlasManagementSystem.GetTrainingSprite(icon, sprite =>
        {
            if (this.Exists()) ThumbnailIcon.Sprite = sprite;
            IsReady = true;
        });
        else IsReady = true;
    }

    /// <summary>Sets the check mark. With <paramref name="shouldAnimate"/> it only appears in <see cref="Celebrate"/>.</summary>
    public void Complete(bool isComplete, bool shouldAnimate)
    {
        CheckMark.Active = isComplete;
        isNewlyCompleted = isComplete && shouldAnimate;
        CheckMark.Place.LocalScale = isNewlyCompleted ? default : System.Numerics.Vector3.One;
    }

    public void Celebrate()
    {
        if (!isNewlyCompleted) return;
        isNewlyCompleted = false;
        CheckMark.Place.ScaleTo(1, CompleteAnimationDuration).With(MotionStyle.PopInEase).After(CompleteAnimationDelay).On(CheckMark);
    }

    public void PlayShakeAnimation()
    {
        if (shaking is { IsActive: true }) return;
        shaking = Tween.Punch(() => Place.LocalScale, value => Place.LocalScale = value, new(0.14f, 0.14f, 0), 0.9, 6).On(this);
    }

    /// <summary>Only the first exercise of a set shows the invitation to begin.</summary>
    public virtual void SetGetStarted(bool isComplete, bool isFirst) => GetStarted.SetGetStarted(isFirst && !isComplete);

    /// <summary>Sets up the parts that are specific to the kind of exercise.</summary>
    protected virtual void SetUp() { }
}
