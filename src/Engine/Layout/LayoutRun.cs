using Engine.Objects;

namespace Engine.Layout;

/// <summary>
/// Runs fitters and groups: first all widths, then all heights, each from the top down, so that a text knows its width when it is asked for
/// its height.
/// </summary>
internal static class LayoutRun
{
    private const int MostRounds = 10;
    private static readonly List<UiRect> roots = [];
    [OutlivesRun("only compared")] private static int pass;
    private static bool isTelling;

    static LayoutRun() => StaticState.Cleared += Forget;

    private static void Forget()
    {
        roots.Clear();
        isTelling = false;
    }

    public static void Now(UiRect rect)
    {
        LayOut(RootOf(rect));
        Tell();
    }

    /// <summary>Lays out all marked rectangles, and those that are marked meanwhile, until none is left.</summary>
    public static void Run()
    {
        for (var round = 0; round < MostRounds; round++)
        {
            if (LayoutMarks.Waiting.Count > 0) RunMarked();
            Tell();
            if (LayoutMarks.Waiting.Count == 0) return;
        }
        EngineLog.Warning($"The layout of {LayoutMarks.Waiting[0].Object} does not come to rest.");
        LayoutMarks.Clear();
    }

    public static void LayOut(UiRect root)
    {
        if (!root.Object.ActiveInScene) return;
        for (var axis = Axis.Horizontal; axis <= Axis.Vertical; axis++) LayOut(root, axis);
    }

    public static void LayOut(UiRect root, Axis axis)
    {
        Fit(root, axis);
        Arrange(root, axis);
    }

    private static void RunMarked()
    {
        var marked = LayoutMarks.Take();
        var first = ++pass;
        foreach (var rect in marked)
        {
            if (rect.Object.IsGone || rect.Object.IsLeaving) continue;
            var root = RootOf(rect);
            if (root.LaidOutIn >= first) continue;
            root.LaidOutIn = first;
            roots.Add(root);
        }
        foreach (var root in roots)
            if (!IsBelowAnother(root, first)) LayOut(root);
        roots.Clear();
        marked.Clear();
    }

    private static bool IsBelowAnother(UiRect root, int first)
    {
        for (var above = root.ParentRect; above is not null; above = above.ParentRect)
            if (above.LaidOutIn >= first) return true;
        return false;
    }

    /// <summary>Returns the highest rectangle whose size or children may depend on this one.</summary>
    private static UiRect RootOf(UiRect rect)
    {
        while (rect.ParentRect is { } above
            && (above.Object.Get<IArranger>() is Component { On: true } || above.Object.Get<FitContent>() is { On: true })) rect = above;
        return rect;
    }

    private static void Fit(UiRect rect, Axis axis)
    {
        var components = rect.Object.ComponentList;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is not IFitter fitter || !components[i].IsActiveAndOn) continue;
            try { fitter.Fit(axis); }
            catch (Exception error) { EngineLog.Error(error, fitter); }
        }
    }

    private static void Arrange(UiRect rect, Axis axis)
    {
        foreach (var child in rect.Object.Children)
            if (child is { ActiveInScene: true, Place: UiRect place }) Fit(place, axis);
        var components = rect.Object.ComponentList;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is not IArranger arranger || !components[i].IsActiveAndOn) continue;
            try { arranger.Arrange(axis); }
            catch (Exception error) { EngineLog.Error(error, arranger); }
        }
        foreach (var child in rect.Object.Children)
            if (child is { ActiveInScene: true, Place: UiRect place }) Arrange(place, axis);
    }

    private static void Tell()
    {
        // If a SizeChanged hook starts another layout, the remaining hooks are called after it has returned.
        if (isTelling) return;
        isTelling = true;
        try { HookLists.Sized.Run(Component.SizeChangedOf); }
        finally { isTelling = false; }
    }
}
