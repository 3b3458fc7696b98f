using App.Utility;
using App.Videos;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;

namespace App.Field.Training.Lessons;

/// <summary>An exercise with a video. While the video is not loaded, the button is grey and shows the progress of the download.</summary>
public sealed class ExerciseButtonVideo : ExerciseButton
{
    private static readonly Color disabledColor = new(167 / 255f, 172 / 255f, 172 / 255f, 1);
    private IDownloadManagementSystem downloads = null!;

    [field: Designed] public SceneObject PlayIcon { get; set; } = null!;
    [field: Designed] public SceneObject DownloadIcon { get; set; } = null!;
    [field: Designed] public SceneObject Progress { get; set; } = null!;

    /// <summary>Covers the part of the progress ring that is not loaded yet.</summary>
    [field: Designed] public Picture ProgressLeft { get; set; } = null!;

    private string Address => Visit.ExerciseData.ExerciseAddress ?? "";

    public void InjectDependencies(IDownloadManagementSystem downloads) => this.downloads = downloads;

    public override void SetGetStarted(bool isComplete, bool isFirst)
    {
        if (Visit.ExerciseData.LocalisationKey.Length == 0) base.SetGetStarted(isComplete, isFirst);
    }

    protected override void SetUp()
    {
        if (Visit.ExerciseData.LocalisationKey is { Length: > 0 } words) GetStarted.SetLabel(words, Visit.ExerciseData.TitleLabelColor);
        ShowState();
    }

    protected override void Enabled()
    {
        downloads.OnDownloadStarted += OnDownloadChanged;
        downloads.OnDownloadRemoved += OnDownloadChanged;
        downloads.OnDownloadProgress += OnDownloadProgress;
        downloads.OnDownloadEnded += OnDownloadEnded;
        if (Visit is not null) ShowState(); // the file may have been loaded or deleted in the meantime
    }

    protected override void Disabled()
    {
        downloads.OnDownloadStarted -= OnDownloadChanged;
        downloads.OnDownloadRemoved -= OnDownloadChanged;
        downloads.OnDownloadProgress -= OnDownloadProgress;
        downloads.OnDownloadEnded -= OnDownloadEnded;
    }

    private void OnDownloadChanged(string name)
    {
        if (name == Address) ShowState();
    }

    private void OnDownloadEnded(DownloadEndedEventArgs ended) => OnDownloadChanged(ended.FileName);

    private void OnDownloadProgress(string name, float progress)
    {
        if (name != Address) return;
        if (!Progress.Active) ShowState();
        ProgressLeft.Filled = 1 - progress;
    }

    private void ShowState()
    {
        var isLoading = downloads.IsInActiveDownloads(Address);
        var isThere = !Visit.ContentData.IsDownloadable || downloads.IsDownloaded(Address);
        if (isLoading && !Progress.Active) ProgressLeft.Filled = 1;
        (Progress.Active, PlayIcon.Active, DownloadIcon.Active) = (isLoading, !isLoading && isThere, !isLoading && !isThere);
        ThumbnailIcon.Tint = isThere ? ColorLibrary.White : disabledColor;
        Button.Usable = !isLoading;
    }
}
