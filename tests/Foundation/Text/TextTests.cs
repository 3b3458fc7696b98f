using System.Xml;
using Foundation.Logging;
using Foundation.Text;

namespace Foundation.Tests.Text;

public sealed class TextTests
{
    [Theory]
    [InlineData("Élan 2", "Elan_2")]
    [InlineData("2x4", "_2x4")]
    [InlineData("a:b", "a:b")]
    [InlineData("a:b:", "a_b_")]
    [InlineData("", "")]
    public void Names_are_made_fit_for_modelling_programs(string name, string fit) => Assert.Equal(fit, name.ToMayaCompatibleName());

    [Fact]
    public void Texts_are_cut_and_joined()
    {
        Assert.Equal(("name", "", "", ""),
            ("name.ext".GetUntilOrEmpty("."), ".ext".GetUntilOrEmpty("."), "name".GetUntilOrEmpty("."),
                ((string?)null).GetUntilOrEmpty(".")));
        Assert.Equal(("abc", "abcdef"), ("abcdef".Truncate(3), "abcdef".Truncate(10)));
        Assert.Equal("Abc", "abc".FirstCharToUpper());
        Assert.Equal("a_b", "a/b".ToValidFileName());
        Assert.Equal((true, false), ("71001_knobs".IsCommonPartName(), "knobs_71001".IsCommonPartName()));
        Assert.Equal("http://host/base/a/b", new Uri("http://host/base/").Append("/a/", "b").ToString());
    }

    [Fact]
    public void Xml_from_outside_defines_and_fetches_nothing()
    {
        Assert.Equal("1", "<?xml version='1.0'?><a><b>1</b></a>".GetXmlDocument().SelectSingleNode("a/b")!.InnerText);
        var secret = Path.GetTempFileName();
        try
        {
            Assert.Throws<XmlException>(() => $"<!DOCTYPE a [<!ENTITY e SYSTEM '{secret}'>]><a>&e;</a>".GetXmlDocument());
        }
        finally { File.Delete(secret); }
        Assert.Throws<XmlException>(() => string.Concat(Enumerable.Repeat("<a>", 400_000)).GetXmlDocument());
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
