using Foundation.Logging;
using Foundation.Versions;

namespace Foundation.Tests.Versions;

public sealed class VersionTests
{
    [Theory]
    [InlineData("1.2.3.4", 1234)]
    [InlineData("2.1", 2100)]
    [InlineData("1.10.0.0", 2000)]
    [InlineData("2100000.0.0.0", 2_100_000_000)]
    [InlineData("2100000.0.0.1", null)]
    [InlineData("2147483647.0", null)]
    public void Versions_become_store_codes_up_to_the_limit(string version, int? code)
    {
        if (code is { } expected) Assert.Equal(expected, VersionUtil.GetBundleIdentifierCode(Version.Parse(version)));
        else Assert.Throws<ArgumentOutOfRangeException>(() => VersionUtil.GetBundleIdentifierCode(Version.Parse(version)));
    }

    [Fact]
    public void The_program_knows_its_version_and_tools_write_it()
    {
        Assert.True(VersionUtil.Load() > new Version(0, 0, 0, 0));
        Assert.Equal(new Version(0, 0, 0, 0), VersionUtil.Load("Versioning/Missing"));
        var file = Path.Combine(Directory.CreateTempSubdirectory().FullName, "new", "Version.txt");
        VersionUtil.Save(new(1, 2), file);
        Assert.Equal("1.2", File.ReadAllText(file));
        Assert.Throws<FormatException>(() => VersionUtil.Save(new(1, 2), "folder"));
        Directory.Delete(Path.GetDirectoryName(Path.GetDirectoryName(file))!, recursive: true);
    }

    [Fact]
    public void Arguments_are_read_by_name_and_kind()
    {
        var line = new CommandLineParser("-buildVersion", "1.4.2", "-count", " 42 ", "-level", "warn", "-kind", "none", "-verbose");
        Assert.Equal((42, LogLevel.WARN, true),
            (line.GetArgumentValue<int>("-count"), line.GetArgumentValue<LogLevel>("-level"), line.ContainsArgument("-verbose")));
        Assert.Equal(new Version(1, 4, 2), line.GetVersionOrDefault("-buildVersion", new()));
        Assert.Equal(new Version(0, 0), line.GetVersionOrDefault("-missing", new()));

        string Refused(Action action) => Assert.Throws<CommandLineParserException>(action).Message;
        Assert.Equal("Argument value not found. Missing, Empty, or Null", Refused(() => line.GetArgumentValue<string>("-verbose")));
        Assert.Equal("Argument not found", Refused(() => line.GetArgumentValue<string>("-missing")));
        Assert.Equal("Failed parsing enum with exception: ArgumentException", Refused(() => line.GetArgumentValue<LogLevel>("-kind")));
        Assert.Equal("Invalid Argument Format. All Arguments must start with a '-' character",
            Refused(() => line.ContainsArgument("verbose")));
    }
}
