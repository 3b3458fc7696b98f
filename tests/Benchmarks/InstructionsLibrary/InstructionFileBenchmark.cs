/*
 * Checks that reading a building set costs at most twice the time and three times the memory of
 * parsing the same XML alone. Write makes up a large set in memory, once in an older and once in a
 * newer format version. MillisecondsEach times both ways of reading it, Held weighs what each
 * leaves alive, and Limits records the outcome. The limits are ratios, so they depend less on the
 * speed of the machine than plain times would.
 */
using System.Text;
using System.Xml.Linq;
using InstructionsLibrary;

namespace Benchmarks.InstructionsLibrary;

/// <summary>Reading a large set with all its derived data, against parsing the same text alone.</summary>
internal sealed class InstructionFileBenchmark : IBenchmark
{
    private const int Bricks = 5000, Steps = 1500, StepsInSubBuild = 5;

    public void Run()
    {
        // One version on each side of the switch in Write: 7 refers to things by plain numbers, 9
        // by GUIDs.
        foreach (var version in (int[])[7, 9])
        {
            var file = Write(version);
            var parse = MillisecondsEach(() => XDocument.Load(new MemoryStream(file)));
            var read = MillisecondsEach(() => BuildingExperienceFactory.Create(new MemoryStream(file), out _));
            var parsed = Held(() => XDocument.Load(new MemoryStream(file)));
            var held = Held(() => BuildingExperienceFactory.Create(new MemoryStream(file), out _));
            Limits.Check(read / parse <= 2,
                $"  version {version}, {file.Length / 1e6:0.0} MB: {read:0.0} ms, parsing alone {parse:0.0} ms: " +
                    $"{read / parse:0.00} times (at most 2)");
            Limits.Check(held <= 3 * parsed,
                $"    holds {held / 1e6:0.0} MB, the parsed text {parsed / 1e6:0.0} MB: {(double)held / parsed:0.00} times (at most 3)");
        }
    }

    // Several runs are measured together, because garbage is collected only about every second run.
    private static double MillisecondsEach(Action action)
    {
        // The median of nine batches is divided by the batch size, so 600 ms for a batch give 30
        // ms a call.
        const int Together = 20;
        Repeat(); // until all is compiled for speed
        return Measure.Milliseconds(Repeat, runs: 9) / Together;

        void Repeat()
        {
            for (var i = 0; i < Together; i++) action();
        }
    }

    private static long Held(Func<object> make)
    {
        // The forced collections before and after leave only living objects in the difference, so
        // garbage from parsing does not count.
        var before = GC.GetTotalMemory(forceFullCollection: true);
        var made = make();
        var held = GC.GetTotalMemory(forceFullCollection: true) - before;
        // Without this the object could be collected before the second reading, and the result
        // would be close to zero.
        GC.KeepAlive(made);
        return held;
    }

    /// <summary>Writes a set as designers deliver it: every step with its boxes, every fifth one a sub-build that is lifted in.</summary>
    private static byte[] Write(int version)
    {
        // The fixed seed gives both versions the same random values, so they differ in format and
        // not in content.
        var random = new Random(1);
        var named = version >= 8;
        var text = new StringBuilder($"""<QBXF versionMajor="{version}" versionMinor="0" name="Large set">""").Append("\n  <Bricks>\n");
        for (var i = 1; i <= Bricks; i++)
            text.Append($"""
                    <Brick {Id("brick", i)} designID="{random.Next(110000, 110200)};1" itemNos="{random.Next(4000000, 4001000)}">
                      <Part {Id("part", i)} designID="{random.Next(110000, 110200)};1" materials="{random.Next(1, 19)}:ShinyPlastic">
                        <Bone {Id("bone", i)} position="{Numbers(3)}" rotation="0,0.7071068,0,0.7071068" />
                      </Part>
                    </Brick>

                """);
        text.Append("  </Bricks>\n");
        if (named) text.Append("""<BuildingInstructions><BuildingInstruction uuid="instruction">""");
        else text.Append("<BuildingInstruction>");
        text.Append("""<Steps name="Large set" cameraType="Standard">""");
        var (brick, subBuild) = (0, 0);
        for (var i = 1; i <= Steps; i++)
        {
            var isLast = i % (StepsInSubBuild + 1) == 0;
            // Steps come in groups of six: step 1 opens an outer step with a sub-build, and step 6
            // closes both. The second condition keeps a group from opening when too few steps are
            // left to close it. The outer step takes number 1500 + i, which no inner step uses.
            if (i % (StepsInSubBuild + 1) == 1 && i + StepsInSubBuild <= Steps)
                text.Append(
                    $"""<Step {Id("step", Steps + i)} {View()}><SubBuild {Id("build", ++subBuild)} name="Part {subBuild}" """ +
                        $"""cameraType="Standard" visibleFitting="{Numbers(6)}">""");
            text.Append($"""      <Step {Id("step", i)} name="Step {i}" {View()}>""").Append('\n');
            // Spreads the bricks evenly by whole division: the first three steps end at bricks 3,
            // 6 and 10, and step 1500 ends at 5000. Since the counter carries on, each brick is
            // placed exactly once.
            for (var last = Bricks * i / Steps; brick < last;)
                text.Append($"""        <In brickRef="{Key("brick", ++brick)}" />""").Append('\n');
            text.Append("      </Step>\n");
            if (!isLast) continue;
            text.Append("</SubBuild>").Append($"""<Explode {Id("explosion", i)} explosionPosition="0,3,0">""");
            // The part and the arrow belong to the brick placed last, which is number 20 for the
            // first sub-build.
            text.Append(named ? $"""<Part partRef="{Key("part", brick)}" />""" : $"""<Parts partRefs="{brick}" />""");
            text.Append($"""<Arrow boneRef="{Key("bone", brick)}" headTangent="0,1,0" tailTangent="0,-1,0" /></Explode></Step>""")
                .Append('\n');
        }
        text.Append(named ? "</Steps></BuildingInstruction></BuildingInstructions></QBXF>" : "</Steps></BuildingInstruction></QBXF>");
        return Encoding.UTF8.GetBytes(text.ToString());

        // Called with the same kind and number, this gives the same key, which is how references
        // find their targets. In a GUID the length and first letter of the kind tell part 1 from
        // step 1.
        string Key(string kind, int number) =>
            named ? new Guid(number, (short)kind.Length, (short)kind[0], new byte[8]).ToString() : $"{number}";
        string Id(string kind, int number) => $"{(named ? "uuid" : "refID")}=\"{Key(kind, number)}\"";
        // The invariant culture keeps the decimal point a dot; a decimal comma would clash with
        // the commas between the numbers.
        string Numbers(int count) =>
            string.Join(',', Enumerable.Range(0, count).Select(_ => FormattableString.Invariant($"{random.NextSingle() * 20:0.####}")));
        string View() =>
            $"""cameraFocusPoint="{Numbers(3)}" cameraDistance="40" inBricksFitting="{Numbers(6)}" """ +
                $"""visibleFitting="{Numbers(6)}" subBuildFitting="{Numbers(6)}" """;
    }
}
