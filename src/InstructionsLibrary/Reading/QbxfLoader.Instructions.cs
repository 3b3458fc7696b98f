/*
 * Reads building instructions, either the single one of older files or a list with an optional
 * graph. An instruction holds a root sub-build, sub-builds hold steps, and steps hold bricks,
 * views and further sub-builds, so ReadSubuild, ReadSteps and ReadSubBuilds call each other in
 * turn. Two pieces of state follow the descent: brickMap, the copied bricks of the current
 * instruction, and around, the sub-builds being read. Links that may point forward, to masters and
 * range steps, are queued in deferred and work only once those actions run.
 */
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace InstructionsLibrary.Reading;

internal partial class QbxfLoader
{
    /// <summary>The one instruction that a file holds up to version 7.</summary>
    private BuildingInstruction ReadSingleInstruction(Element root)
    {
        var element = root.SelectRequiredNode("BuildingInstruction");
        // Name and metas come from the root or from the instruction element, depending on the
        // grammar; behaviours come from the instruction element in both cases.
        var naming = grammar.InstructionNamedByRoot ? root : element;
        var instruction = new BuildingInstruction
        {
            Name = naming.ReadString("name"),
            Metas = ReadMetas(naming),
            Behaviors = ReadBehaviors(element),
        };
        // Either Steps is the root sub-build itself and carries its settings, or the settings
        // stand on the instruction and Steps holds only the steps.
        if (grammar.StepsAreRootSubBuild) ReadSubuild(instruction.RootSubBuild, element.Child("Steps"), null);
        else
        {
            ReadSubBuildSettings(instruction.RootSubBuild, element);
            ReadSteps(element.Child("Steps"), instruction.RootSubBuild);
        }
        instruction.VisibilityRanges = ReadBIVisibilityRanges(element);
        return instruction;
    }

    private void ReadInstructions(Element root, BuildingExperience experience)
    {
        // An instruction may copy stickers to change them: the parts under them must be known by then.
        if (grammar.Overrides) RunDeferred();

        foreach (var element in root.SelectRequiredNode("BuildingInstructions").ChildrenNamed("BuildingInstruction"))
            experience.BuildingInstructions.Add(ReadBuildingInstruction(element));
        if (experience.BuildingInstructions.Count == 0) throw new FormatException("Required XML tag not found BuildingInstruction");
        // Comes after the instructions, because the leaves of the graph look them up by uuid.
        if (root.Child("BIGraph") is { Exists: true } graph) experience.Graph = ReadGraph(graph);
    }

    private BuildingInstruction ReadBuildingInstruction(Element element)
    {
        var instruction = loaded.AddBuildingInstruction(element.ReadString("uuid"));
        instruction.Name = element.ReadString("name");
        instruction.Metas = ReadMetas(element);
        instruction.Behaviors = ReadBehaviors(element);
        // Each instruction starts with an empty map, so copies made for one don't reach the next.
        // The overrides must be read before the steps, which then resolve their references to the
        // changed copies.
        if (grammar.Overrides) ReadOverrides(element, brickMap = new());
        ReadSubuild(instruction.RootSubBuild, element.Child("Steps"), null);
        instruction.VisibilityRanges = ReadBIVisibilityRanges(element);
        return instruction;
    }

    /// <summary>
    /// Parent is null for the root sub-build and the containing step for any other. The depth check
    /// comes first, as this method is reached again through ReadSteps and ReadSubBuilds.
    /// </summary>
    private void ReadSubuild(SubBuild subBuild, Element element, Step? parent)
    {
        CheckDepth();
        subBuild.Parent = parent;
        ReadSubBuildSettings(subBuild, element);
        subBuild.Behaviors = ReadBehaviors(element);
        ReadSteps(element, subBuild);
        if (!grammar.Uuids) subBuild.PersistentId = element.ReadString("uuid");
        ReadStartImageViews(element, subBuild);
        if (grammar.FunctionArrows) subBuild.FunctionArrowColorId = element.ReadOptionalInt("functionArrowColor");
        if (grammar.PreferredFittings) subBuild.InternalPreferredFitting = element.ReadOptionalPreferredFitting("preferredFitting");
    }

    private void ReadSubBuildSettings(SubBuild subBuild, Element element)
    {
        subBuild.Name = element.ReadString("name");
        ReadArrowDesign(element, subBuild.ArrowDesign, "explosionArrowColor", "explosionArrowStyle");
        subBuild.BICamera = ReadBICamera(element, Instructions.BICamera.Type.Standard);
        subBuild.VisibleElementsCameraFitting = element.ReadBox("visibleFitting");
        ReadBIOrientationReference(element, subBuild.OrientationReference);
        subBuild.Orientation = element.ReadBIOrientation(isStep: false)!;
    }

    private void ReadSubBuilds(Element element, Step step)
    {
        foreach (var child in element.ChildrenNamed("SubBuild"))
        {
            var id = ReadId(child);
            var subBuild = loaded.AddSubBuild(id);
            // The id stays in around only while the content of the sub-build is read. A MultiBuild
            // inside can so recognise a master that contains it, while later siblings are free to
            // name the same one.
            around.Add(id);
            ReadSubuild(subBuild, child, step);
            around.Remove(id);
            step.SubBuilds.Add(subBuild);
        }
    }

    private void ReadSteps(Element element, SubBuild subBuild)
    {
        foreach (var child in element.ChildrenNamed("Step"))
        {
            var step = loaded.AddStep(ReadId(child));
            // Taken before the step is added, so the first step of a sub-build has index 0.
            step.LocalIndex = subBuild.Steps.Count;
            subBuild.Steps.Add(step);
            step.Name = child.ReadString("name");
            // Name, Parent and index are set before the content is read, since sub-builds and
            // views receive this step while it is still being filled.
            step.Parent = subBuild;
            ReadInBricks(child, step);
            ReadSubBuilds(child, step);
            ReadMultiBuilds(child, step);
            ReadExtraViews(child, step);
            ReadRealSizeViews(child, step);
            ReadEndOnHighViews(child, step);
            step.Behaviors = ReadBehaviors(child);
            ReadArrowDesign(child, step.ArrowDesign, "explosionArrowColor", "explosionArrowStyle");
            step.View = ReadView(child, step, step);
            if (grammar.FunctionArrows) step.FunctionArrowColorId = child.ReadOptionalInt("functionArrowColor");
            if (grammar.PreferredFittings) step.InternalPreferredFitting = child.ReadOptionalPreferredFitting("preferredFitting");
        }
    }

    private void ReadInBricks(Element element, Step step)
    {
        foreach (var child in element.ChildrenNamed("In"))
        {
            // A brick that can't be found is skipped here, whereas a MultiBuild with a missing
            // brick is an error.
            if (DereferenceBrick(ReadReference(child, "brickRef"), brickMap) is not { } brick) continue;
            step.InBricks.Add(new() { Brick = brick, Name = child.ReadString("name"), Behaviors = ReadBehaviors(child) });
        }
    }

    private void ReadMultiBuilds(Element element, Step step)
    {
        foreach (var child in element.ChildrenNamed("MultiBuild"))
        {
            var multiBuild = new MultiBuild { Parent = step, Name = child.ReadString("name") };
            foreach (var pair in child.ChildrenNamed("MultiBuildBrick"))
            {
                var actual = DereferenceBrick(ReadReference(pair, "actualBrickRef"), brickMap)
                    ?? throw new FormatException("Invalid multibuild - no actual brick specified");
                var original = DereferenceBrick(ReadReference(pair, "originalBrickRef"), brickMap)
                    ?? throw new FormatException("Invalid multibuild - no original brick specified");
                // BrickMap leads from the actual brick to the original. An actual brick may occur
                // once; the same original may stand behind several.
                if (!multiBuild.BrickMap.TryAdd(actual, original))
                    throw new FormatException("Invalid multibuild - an actual brick stands in it twice");
                multiBuild.Bricks.Add(actual);
            }
            step.MultiBuilds.Add(multiBuild);

            var master = ReadReference(child, "masterSubBuildRef");
            if (master.IsNone) throw new FormatException("Invalid multibuild - no master specified");
            // This must be checked now, as around is only meaningful during the descent. The name
            // in the message can be looked up because the sub-build was registered before its id
            // was added.
            if (around.Contains(master))
                throw new FormatException($"Invalid multibuild - \"{loaded.GetSubBuild(master)!.Name}\" would hold a copy of itself");
            // The master may be defined further on in the file, so both directions of the link are
            // made when the deferred actions run.
            deferred.Add(() =>
            {
                multiBuild.Master = loaded.GetSubBuild(master)!;
                multiBuild.Master.MultiBuilds.Add(multiBuild);
            });
        }
    }

    private List<VisibilityRange> ReadBIVisibilityRanges(Element instruction)
    {
        var ranges = new List<VisibilityRange>();
        // Grammars without ranges give an empty list, not null.
        if (!grammar.VisibilityRanges) return ranges;
        foreach (var element in instruction.Child("VisibilityRanges").ChildrenNamed("VisibilityRange"))
        {
            var range = new VisibilityRange
            {
                Name = element.ReadString("name"),
                State = GenericParser.ParseEnum<VisibilityRange.VisibilityState>(element.ReadString("visibilityState")),
            };
            ranges.Add(range);
            // By the time the action runs, brickMap may already belong to a later instruction; the
            // local variable keeps the map that is right for this range.
            var copies = brickMap;
            deferred.Add(() =>
            {
                // Steps and bricks are looked up late, so the range gets its name and state at
                // once but has no ends until the deferred actions have run.
                range.StartStep = loaded.GetStep(ReadReference(element, "startStepRef"));
                range.EndStep = loaded.GetStep(ReadReference(element, "endStepRef"));
                range.Bricks = ReadNamedBricks(element, copies);
            });
        }
        return ranges;
    }

    /// <summary>The bricks that an element names: as a list of numbers up to version 7, by "Brick" children since.</summary>
    private List<Brick> ReadNamedBricks(Element element, BrickMap? brickMap) => grammar.Uuids
        ? ReadBrickRefs(element, brickMap)
        : [.. element.ReadIntList("brickRefs").Select(reference => loaded.GetBrick(reference)).OfType<Brick>()];
}
