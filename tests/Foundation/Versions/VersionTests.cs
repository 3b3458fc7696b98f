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
        Assert.Contains("missing", Assert.Single(LoggedErrors.Take()).Text);
        var file = Path.Combine(Directory.CreateTempSubdirectory().FullName, "new", "Version.txt");
        VersionUtil.Save(new(1, 2), file);
        Assert.Equal("1.2", File.ReadAllText(file));
        Assert.Throws<FormatException>(() => VersionUtil.Save(new(1, 2), "folder"));
        Directory.Delete(Path.GetDirectoryName(Path.GetDirectoryName(file))!, recursive: true);
    }
}
