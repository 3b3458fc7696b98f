/*
 * Gives the reader broken, endless or oddly declared files and checks the kind and wording of the
 * error. Most tests go through TestFile, which takes a version and the contents, while those about
 * the document itself pass the whole text to the factories. Failures in the factories are also
 * expected in the log, which is listened to through a static delegate.
 */
using System.Text;
using System.Xml;
using Foundation.Logging;
using InstructionsLibrary.Reading;

namespace InstructionsLibrary.Tests.Reading;

/// <summary>Whatever a file contains, reading it ends soon, with an error that says what is wrong.</summary>
public sealed class FailureTests
{
    /// <summary>
    /// Messages are compared in full, so a change of wording has to be made here too. A missing
    /// refID shows up as -1. The brick ids "3" clash although one is a refID and the other a uuid,
    /// because both are looked up together. In the last case the sub-build repeats itself from
    /// within, so writing it out would never end.
    /// </summary>
    [Theory]
    [InlineData("7.0", "", "Required XML tag not found BuildingInstruction")]
    [InlineData("8.0", "", "Required XML tag not found BuildingInstructions")]
    [InlineData("8.0", "<BuildingInstructions/>", "Required XML tag not found BuildingInstruction")]
    [InlineData("8.0", "<BuildingInstructions><BuildingInstruction/></BuildingInstructions>", "Empty UUID for building instruction")]
    [InlineData("6.0", "<Bricks><Brick/></Bricks>", "Invalid refId for brick: -1")]
    [InlineData("6.0", "<Bricks><Brick refID='1' uuid=' '/></Bricks>", "Empty UUID for brick")]
    [InlineData("8.0", "<Bricks><Brick refID='3'/></Bricks>", "Empty UUID for brick")]
    [InlineData("8.0", "<Bricks><Brick uuid='b'><Part/></Brick></Bricks>", "Empty UUID for part")]
    [InlineData("7.0", "<Cameras><Camera/></Cameras>", "Invalid refId for camera: -1")]
    [InlineData("6.0", "<Bricks><Brick refID='3' uuid='u7'/><Brick refID='4' uuid='3'/></Bricks>", "Two objects have the brick id \"3\"")]
    [InlineData("7.0", "<Configurations><Configuration/></Configurations>",
        "String () is not an encoded enum of type (InstructionsLibrary.Bricks.ConfigType)")]
    [InlineData("7.0", "<BuildingInstruction><Steps><Step/></Steps></BuildingInstruction>", "Invalid refId for step: -1")]
    [InlineData("7.0", "<BuildingInstruction><Steps cameraRef='5'/></BuildingInstruction>", "No camera has the id \"5\"")]
    [InlineData("7.0", "<BuildingInstruction><Steps><Step refID='1'><MultiBuild/></Step></Steps></BuildingInstruction>",
        "Invalid multibuild - no master specified")]
    [InlineData("7.0", "<BuildingInstruction><Steps><Step refID='1'>"
        + "<MultiBuild><MultiBuildBrick/></MultiBuild></Step></Steps></BuildingInstruction>",
        "Invalid multibuild - no actual brick specified")]
    [InlineData("7.0", "<BuildingInstruction><Steps><Step refID='1' visibleFitting='1,2,3,4,5,six'/></Steps></BuildingInstruction>",
        "\"visibleFitting\" should be a number, not \"six\"")]
    [InlineData("7.0", "<BuildingInstruction><Steps><Step refID='1'><SubBuild refID='1' name='Mirror'>"
        + "<Step refID='2'><MultiBuild masterSubBuildRef='1'/></Step></SubBuild></Step></Steps></BuildingInstruction>",
        "Invalid multibuild - \"Mirror\" would hold a copy of itself")]
    public void Broken_contents(string version, string contents, string message) =>
        Assert.Equal(message, Assert.Throws<FormatException>(() => TestFile.Read(version, contents)).Message);

    [Fact]
    public void Every_failure_is_logged_and_is_a_format_error_but_for_the_version()
    {
        var log = new List<string>();
        void Keep(Log.Severity severity, string message) => log.Add($"{severity} {message}");
        // The delegate is static and outlives the test, so the handler has to be removed in the
        // finally block even if an assertion fails.
        Log.Delegate += Keep;
        try
        {
            // The text ends with two elements still open. The parser's own exception is kept as
            // the inner one.
            var error = Assert.Throws<FormatException>(() => Read("<QBXF versionMajor='7'><Bricks>"));
            Assert.IsType<XmlException>(error.InnerException);
            Assert.Equal("Required XML tag not found QBXF", Assert.Throws<FormatException>(() => Read("<html/>")).Message);
            // Without version attributes the version is taken as 0.0. This error keeps its own
            // type instead of becoming a plain format error.
            Assert.Equal("Unsupported QBXF version 0.0",
                Assert.Throws<VersionException>(() => ModelFactory.Create(TestFile.Text("<QBXF/>"))).Message);
        }
        finally
        {
            Log.Delegate -= Keep;
        }
        // Three failures give exactly three entries, so none is logged twice on its way up.
        Assert.Equal(3, log.Count);
        Assert.StartsWith("Fatal Failed to load building experience: System.Xml.XmlException", log[0]);
        Assert.StartsWith("Fatal Failed to load model: InstructionsLibrary.Reading.VersionException", log[2]);
    }

    [Fact]
    public void Entities_are_neither_expanded_nor_fetched()
    {
        // The name uses the entity x, so the root cannot be read without resolving it, whether x
        // points to a file or is built from other entities.
        const string Root = "<QBXF versionMajor='7' name='&x;'><BuildingInstruction/></QBXF>";
        Assert.Throws<FormatException>(() => Read($"<!DOCTYPE QBXF [<!ENTITY x SYSTEM 'file:///etc/hostname'>]>{Root}"));
        Assert.Throws<FormatException>(() => Read($"<!DOCTYPE QBXF [<!ENTITY y 'lol'><!ENTITY x '&y;&y;&y;'>]>{Root}"));
        // A document type alone is no error. The file it names is not fetched, so the call simply
        // returns, and that is the check.
        Read($"<!DOCTYPE QBXF SYSTEM 'file:///missing.dtd'>{Root.Replace("&x;", "x")}");
    }

    /// <summary>
    /// The first row nests steps and sub-builds in turn; the second keeps one step and nests
    /// explosions inside it, using the inner pair of texts.
    /// </summary>
    [Theory]
    [InlineData("<Step uuid='s{0}'><SubBuild uuid='b{0}'>", "</SubBuild></Step>")]
    [InlineData("<Step uuid='s{0}'><Explode uuid='e{0}'>", "</Explode></Step>", "<Explode uuid='e{0}'>", "</Explode>")]
    public void Endless_nesting_ends_as_an_error(string open, string close, string? innerOpen = null, string? innerClose = null)
    {
        // Deep enough to overflow the stack of an unlimited recursive reader, which would end the
        // whole test process, as .NET cannot catch that.
        const int Depth = 100_000;
        var steps = new StringBuilder().AppendFormat(open, 0);
        for (var i = 1; i < Depth; i++) steps.AppendFormat(innerOpen ?? open, i);
        // Closes all levels but the outermost, whose own closing text is appended below, so the
        // markup is balanced and depth is what fails.
        for (var i = 1; i < Depth; i++) steps.Append(innerClose ?? close);
        Assert.Equal("The file's elements are nested too deeply",
            Assert.Throws<FormatException>(() => TestFile.ReadSteps("8.0", steps.Append(close).ToString())).Message);
    }

    private static void Read(string text) => BuildingExperienceFactory.Create(TestFile.Text(text), out _);
}
