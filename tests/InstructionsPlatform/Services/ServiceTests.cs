using Engine;
using Engine.Media;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;
using InstructionsPlatform.Services;

namespace InstructionsPlatform.Tests.Services;

public sealed class ServiceTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly string content = Directory.CreateTempSubdirectory("texts-").FullName;
    private readonly string packaged = Folders.Packaged;

    public ServiceTests()
    {
        Write("Platform/en", """{ "A": "a", "B": "b" }""");
        Write("Platform/fr", """{ "A": "un" }""");
        Write("Own/en", """{ "A": "own", "C": "c" }""");
        Folders.Packaged = content;
    }

    public void Dispose()
    {
        run.Dispose();
        Folders.Packaged = packaged;
        Directory.Delete(content, recursive: true);
    }

    private void Write(string table, string texts)
    {
        var file = Path.Combine(content, "TextTables", table + ".json");
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, texts);
    }

    [Theory]
    [InlineData("fr-CA", "fr")]
    [InlineData("fr_FR", "fr")]
    [InlineData("de", "en")]
    [InlineData("no locale", "en")]
    public void A_language_that_is_missing_gives_way_to_its_parent_or_to_English(string asked, string found)
    {
        var texts = new PlovoLocalizationService();
        texts.SetCurrentLocale(asked);
        Assert.Equal(found, texts.GetCurrentLocaleCode());
    }

    [Fact]
    public void Texts_come_from_the_first_table_that_has_them_in_the_own_language_first()
    {
        var texts = new PlovoLocalizationService();
        texts.AddSource("Own");
        texts.SetCurrentLocale("fr");
        Assert.Equal(["un", "b", "c", "No translation found for D"], new[] { "A", "B", "C", "D" }.Select(texts.GetString));
    }

    [Fact]
    public void Sounds_end_by_themselves_and_loops_when_they_are_told_to()
    {
        File.WriteAllBytes(Path.Combine(content, "Click.wav"), OneSecond());
        using var audio = new AudioManager();
        audio.PlaySfx("Missing");
        Assert.Equal(0, Sounding());
        for (var step = 0; step < 3; step++) audio.PlaySfx("Click", shouldChangePitch: true); // heard once: a finger flies over the slider
        HandClock.Advance(0.5);
        Assert.Equal(1, Sounding());
        HandClock.Advance(1);
        Assert.Equal(0, Sounding());

        var music = audio.PlayMusic("Click");
        HandClock.Advance(5);
        Assert.Equal((music, 1), (audio.GetCurrentMusicId(), Sounding()));
        audio.PauseSound(music);
        audio.FadeAudioTo(Guid.NewGuid(), 0, 1);
        HandClock.Advance(1);
        Assert.Equal(1, Sounding());
        audio.StopLoopingSound(music, 1);
        Assert.Equal((Guid.Empty, 1), (audio.GetCurrentMusicId(), Sounding()));
        HandClock.Advance(1.1);
        Assert.Equal(0, Sounding());

        audio.PlayLoopedSfx("Click");
        audio.Dispose();
        HandClock.Advance(0.1);
        Assert.Equal(0, Sounding());
    }

    private static int Sounding() => Scenes.FindAll<SoundSource>().Count;

    /// <summary>A WAV file with one second of silence.</summary>
    private static byte[] OneSecond()
    {
        const int rate = 8000;
        using var file = new MemoryStream();
        using (var writer = new BinaryWriter(file))
        {
            writer.Write("RIFF"u8);
            writer.Write(36 + rate * 2);
            writer.Write("WAVEfmt "u8);
            writer.Write(16);
            writer.Write((short)1);
            writer.Write((short)1);
            writer.Write(rate);
            writer.Write(rate * 2);
            writer.Write((short)2);
            writer.Write((short)16);
            writer.Write("data"u8);
            writer.Write(rate * 2);
            writer.Write(new byte[rate * 2]);
        }
        return file.ToArray();
    }
}
