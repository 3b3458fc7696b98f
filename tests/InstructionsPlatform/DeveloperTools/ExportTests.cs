using Engine.Devices;
using Engine.Machine;
using Engine.Storage;
using InstructionsPlatform.DeveloperTools.Export;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Tests.Loading;
using InstructionsPlatform.Tests.Timeline;
using Newtonsoft.Json.Linq;
using SkiaSharp;

namespace InstructionsPlatform.Tests.DeveloperTools;

public sealed class ExportTests : LoadingTest
{
    [Fact]
    public void A_set_is_exported_the_same_at_each_run()
    {
        Window.Open("Export", offscreen: true);
        Device.Choose(DeviceModel.Phone, 1); // smaller pictures are drawn faster
        var names = Path.Combine(Folders.User, "names.csv");
        File.WriteAllLines(names, ["Design,Colour,Name", .. Directory.GetFiles(
            Path.Combine(Folders.Packaged, "AssetBundles", "BrickGeometryAsset", "android")).Select(static file =>
            $"{Path.GetFileName(file).Split('_')[0]},,Brick")]);
        var files = new[] { "first", "second" }.Select(folder => Await(SetExport.Run(
            new()
            {
                SKU = "81101",
                SessionId = "session",
                IncludeBags = true,
                IncludeEop = true,
                ExportStepJsonData = true,
                RenderArrows = true,
                Archive = true,
            },
            Path.Combine(Folders.User, folder), names: new(names)))).Select(File.ReadAllBytes).ToArray();
        var made = Directory.GetFiles(Path.Combine(Folders.User, "first", "session", "81101"), "*", SearchOption.AllDirectories);
        Assert.DoesNotContain(made,
            file => !File.ReadAllBytes(file).AsSpan().SequenceEqual(File.ReadAllBytes(file.Replace("first", "second"))));
        Assert.True(files[0].AsSpan().SequenceEqual(files[1]));

        var steps = made.Where(static file => file.EndsWith("_StepJson.json", StringComparison.Ordinal))
            .Select(static file => JObject.Parse(File.ReadAllText(file))).ToArray();
        Assert.NotEmpty(steps);
        Assert.All(steps.SelectMany(static step => step["Bricks"]!), static brick => Assert.Equal("Brick", (string?)brick["Name"]));
        Assert.All(steps,
            step => Assert.True(
                new FileInfo(Path.Combine(Folders.User, "first", "session", (string)step["ScreenshotFilePath"]!)).Length > 5000));
        Assert.Equal(steps.Count(static step => step["BagNumber"] is not null),
            made.Count(static file => file.EndsWith("_Bag.png", StringComparison.Ordinal)));
    }

    [Fact]
    public void All_paths_of_a_set_have_the_same_background()
    {
        Window.Open("Export", offscreen: true);
        Device.Choose(DeviceModel.Phone, 1);
        var folder = Await(SetExport.Run(new() { SKU = "81304", SessionId = "session" }, Folders.User));
        var corners = Directory.GetFiles(folder, "*_Step.png", SearchOption.AllDirectories).Select(static file =>
        {
            using var picture = SKBitmap.Decode(file);
            return picture.GetPixel(0, 0);
        });
        Assert.Single(corners.Distinct());
    }

    [Theory]
    [InlineData(false, "0007_s1_Step.png")]
    [InlineData(true, "s1.png")]
    public void Files_are_called_after_their_steps(bool byId, string expected) =>
        Assert.Equal(expected,
            Path.GetFileName(new ExportFolder(Folders.User, new() { SKU = "1", UseStepIdNaming = byId }, "M")
                .GetFilePath(Step("s1"), "Step")));

    [Fact]
    public void Each_copy_of_a_sub_build_has_files_of_its_own()
    {
        var model = SmallModel.Read("""
            <Step uuid="s1">
              <SubBuild uuid="x"><Step uuid="x1"><In brickRef="b1"/></Step></SubBuild>
              <MultiBuild masterSubBuildRef="x"><MultiBuildBrick actualBrickRef="b2" originalBrickRef="b1"/></MultiBuild>
            </Step>
            """);
        var folder = new ExportFolder(Folders.User, new() { SKU = "1" }, "M");
        var copies = SubBuildInfo.Root(model.BuildingInstructions[0].RootSubBuild, MultiBuildOptions.Expand).Steps[0].SubBuilds;
        Assert.Equal(2, copies.Select(copy => folder.GetFilePath(copy.Steps[0], "Step")).Distinct().Count());
    }

    [Theory]
    [InlineData("../../../../away")]
    [InlineData("/etc/away")]
    [InlineData("..")]
    [InlineData("")]
    [InlineData("a\\..\\b\0c")]
    public void Whatever_a_file_calls_its_steps_they_stay_in_the_folder(string name)
    {
        foreach (var byId in new[] { false, true })
        {
            var folder = new ExportFolder(Folders.User, new() { SKU = name, SessionId = name, UseStepIdNaming = byId }, name);
            Assert.NotNull(Folders.Inside(Folders.User, folder.GetFilePath(Step(name), "Step")));
        }
    }

    [Fact]
    public void Words_switch_things_on_and_a_file_keeps_them()
    {
        var parameters = new ScreenshotControllerParameters { SKU = "1", ClearStepBackground = true };
        parameters.LoadAdditionalParameters("EXPORTFORAUDIO  vxid=ABC nonsense");
        Assert.Equal(new()
        {
            SKU = "1",
            Vxid = "abc",
            IncludeEop = true,
            ExportStepJsonData = true,
            UseStepIdNaming = true,
            Archive = true,
            SessionId = "",
        }, parameters with { SessionId = "" });
        var file = Path.Combine(Folders.User, "parameters.json");
        parameters.Save(file);
        Assert.Equal(parameters with { SessionId = "" }, ScreenshotControllerParameters.Load(file));
        Assert.Null(ScreenshotControllerParameters.Load(file + "x"));
    }

    private static CustomBiStep Step(string id) => new(new CustomViewInfo()) { Id = id, ChronologicalIndex = 7 };
}
