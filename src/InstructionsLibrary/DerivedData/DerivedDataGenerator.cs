/*
 * Runs the passes that complete a loaded model in place. For each instruction, repeated sub-builds
 * are expanded first, arrow settings then flow down the tree of sub-builds and steps, camera
 * fittings are chosen, and BuildingOrder numbers the steps and has their views generated. The
 * order matters: copies must exist before they can be numbered, and the view generator reads the
 * arrow settings of the steps.
 */
using InstructionsLibrary.Geometry;
using InstructionsLibrary.Instructions;
using InstructionsLibrary.Reading;

namespace InstructionsLibrary.DerivedData;

/// <summary>Completes a model with what its file leaves implicit: inherited settings, the building order and, for old files, the
/// bags.</summary>
internal static class DerivedDataGenerator
{
    public static void Finish(BuildingExperience experience, QbxfVersion version, bool repeatsMultiBuilds)
    {
        foreach (var instruction in experience.BuildingInstructions)
        {
            var root = instruction.RootSubBuild;
            if (repeatsMultiBuilds) new MultiBuildExpansion().Expand(root);
            root.ArrowDesign.ApplyDefaults(new() { ColorId = 1, Style = 1 });
            InheritArrowSettings(root, functionArrowColor: 1);
            ChooseFittings(root, PreferredFitting.subBuild);
            new BuildingOrder(instruction, new ViewGenerator(version)).Generate();
        }
        if (version.Major <= 6) GroupBags.Take(experience);
    }

    private static void InheritArrowSettings(SubBuild subBuild, int functionArrowColor)
    {
        QbxfLoader.CheckDepth();
        // The value found is also written back, so later readers need not search upwards. A nested
        // sub-build without a colour, under a step with colour 4, gets 4.
        var color = subBuild.FunctionArrowColorId ??= functionArrowColor;
        foreach (var step in subBuild.Steps)
        {
            step.ArrowDesign.ApplyDefaults(subBuild.ArrowDesign);
            var stepColor = step.FunctionArrowColorId ??= color;
            foreach (var nested in step.SubBuilds)
            {
                // Must come before the call below, which hands this design on to the nested steps.
                nested.ArrowDesign.ApplyDefaults(step.ArrowDesign);
                InheritArrowSettings(nested, stepColor);
            }
        }
    }

    private static void ChooseFittings(SubBuild subBuild, PreferredFitting inherited)
    {
        QbxfLoader.CheckDepth();
        foreach (var start in subBuild.StartImageViews) ShowVisible(start.View);
        foreach (var step in subBuild.Steps)
        {
            // The nearest setting wins. Nested sub-builds receive the result as their fallback, so
            // their own settings still come first.
            var preference = step.InternalPreferredFitting ?? subBuild.InternalPreferredFitting ?? inherited;
            step.View.PreferredFitting = ChooseFitting(step.View, preference);
            foreach (var extra in step.ExtraViews) ShowVisible(extra.View);
            foreach (var realSize in step.RealSizeViews) ShowVisible(realSize.View);
            foreach (var end in step.EndOnHighViews) ShowVisible(end.View);
            foreach (var nested in step.SubBuilds) ChooseFittings(nested, preference);
        }

        static void ShowVisible(View view) => view.PreferredFitting = view.VisibleElementsCameraFitting;
    }

    /// <summary>
    /// A camera range that is set and not zero beats any preference; the last arm also serves
    /// subBuild.
    /// </summary>
    private static Box ChooseFitting(View view, PreferredFitting preference) => preference switch
    {
        _ when view.InternalCameraRangeFitting is { IsZero: false } range => range,
        PreferredFitting.inBrick => view.InBricksCameraFitting,
        PreferredFitting.visible => view.VisibleElementsCameraFitting,
        _ => view.SubBuildElementsCameraFitting,
    };
}
