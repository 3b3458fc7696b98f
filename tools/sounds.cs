// Plays the scores in content/sounds/scores into Ogg Vorbis files: dotnet run tools/sounds.cs [NAME...]
//
// A NAME may be the beginning of one. Needs ffmpeg with libvorbis. The same scores always give the same samples.
// How the kit should sound stands in content/sounds/README.md, how to write a score in scores/0-how-to-write.txt.

using System.Diagnostics;
using System.Globalization;
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
var home = Path.Combine(Path.GetDirectoryName(SourceFile())!, "..", "content", "sounds");
var scores = Directory.GetFiles(Path.Combine(home, "scores"), "*.txt").Order(StringComparer.Ordinal)
    .SelectMany(Score.ReadAll).ToList();
if (args.FirstOrDefault(word => !scores.Any(score => score.Name.StartsWith(word))) is { } unknown)
{
    Console.Error.WriteLine($"No sound's name begins with \"{unknown}\".");
    return 2;
}
Parallel.ForEach(scores.Where(score => args.Length == 0 || args.Any(score.Name.StartsWith)), score =>
{
    score.Arrange();
    var sound = Studio.Record(score);
    var (loudness, peak) = Studio.Master(sound, score);
    Studio.Save(sound, score, Path.Combine(home, score.Name + ".ogg"));
    var report = $"{score.Name,-42}{score.Group,-9}{sound[0].Length / (double)Studio.Rate,7:0.00} s {loudness,6:0.0} LUFS {peak,6:0.0} dB";
    Console.WriteLine(string.Join("\n    ", score.Complaints().Prepend(report)));
});
return 0;

static string SourceFile([CallerFilePath] string path = "") => path;

/// <summary>One note. Times are in beats while the score is read, in seconds when it is played.</summary>
record struct Note(double Start, double Length, double Pitch, double EndPitch, double Force)
{
    public readonly double End => Start + Length;
    public readonly double Hz => HzAt(0);

    /// <summary>The frequency at a moment of a glide, from the first pitch (0) to the last (1).</summary>
    public readonly double HzAt(double along) => 440 * Math.Pow(2, (Pitch + (EndPitch - Pitch) * Math.Clamp(along, 0, 1) - 69) / 12);
}

/// <summary>
/// A line of the score: the instrument, its level (dB), its position (-1 left, 1 right), and the lowest pitch for chord notes.
/// </summary>
sealed record Voice(string Name, double Level, double Place, double Floor)
{
    public string Instrument => Name.TrimEnd('2', '3', '4');
    public List<Note> Notes { get; } = [];
}

sealed record Chord(double Start, string Name, int[] Pitches);

/// <summary>A sound as its score file describes it.</summary>
sealed class Score
{
    static readonly Dictionary<string, int[]> Chords = new()
    {
        [""] = [0, 4, 7], ["m"] = [0, 3, 7], ["sus"] = [0, 5, 7], ["add9"] = [0, 4, 7, 14],
        ["6"] = [0, 4, 7, 9], ["m7"] = [0, 3, 7, 10], ["maj7"] = [0, 4, 7, 11], ["7sus"] = [0, 5, 7, 10],
    };

    readonly Dictionary<string, Dictionary<string, List<string>>> sections = [];
    readonly Dictionary<string, Voice> voices = [];
    readonly List<Chord> chords = [];
    string[] form = [""];
    double secondsPerBeat = 0.06, swing = 0.5;
    int meter;

    public required string Name { get; init; }
    public string Group { get; private set; } = "button";
    public bool Loops { get; private set; }
    public double Room { get; private set; } = 0.1;
    public double Length { get; private set; }
    public IEnumerable<Voice> Voices => voices.Values;
    public bool IsMusic => Group is "music" or "film";

    /// <summary>Effects are as loud as their loudest moment.</summary>
    public bool CountsAsWhole => Loops || IsMusic;

    public static IEnumerable<Score> ReadAll(string file)
    {
        Score? score = null;
        var section = "";
        var lines = File.ReadLines(file).Select(line => line.Split("//")[0].Trim()).Where(line => line != "");
        foreach (var line in lines.Append("[end]"))
        {
            var words = Words(line);
            if (line[0] == '[')
            {
                if (score != null) yield return score;
                section = "";
                score = new Score { Name = line[1..line.IndexOf(']')] };
                score.ReadHead(line[(line.IndexOf(']') + 1)..]);
            }
            else if (words[0] == "mix") score!.ReadMix(line[3..]);
            else if (words[0] == "form") score!.form = words[1..];
            else if (words.Length == 1) section = line;
            else score!.ReadLine(section, words[0], line[words[0].Length..].Trim());
        }
    }

    void ReadHead(string text)
    {
        foreach (var setting in text.Split(',', StringSplitOptions.TrimEntries))
        {
            var number = double.Parse(Regex.Match(setting + " 0", "[0-9]+").Value);
            if (setting == "loop") Loops = true;
            else if (setting.EndsWith("/4")) meter = (int)number;
            else if (setting.EndsWith("bpm")) secondsPerBeat = 60 / number;
            else if (setting.EndsWith("ms")) secondsPerBeat = number / 1000;
            else if (setting.StartsWith("swing")) swing = number / 100;
            else if (setting.StartsWith("room")) Room = number / 100;
            else Group = setting;
        }
    }

    void ReadMix(string text)
    {
        foreach (var words in text.Split(',').Select(Words))
        {
            double place = 0, floor = 60;
            for (var i = 2; i < words.Length; i += 2)
            {
                if (words[i] == "from") floor = PitchOf(words[i + 1]);
                else place = double.Parse(words[i + 1]) / (words[i] == "left" ? -100 : 100);
            }
            voices[words[0]] = new Voice(words[0], double.Parse(words[1]), place, floor);
        }
    }

    void ReadLine(string section, string voice, string text)
    {
        var lines = sections.TryGetValue(section, out var known) ? known : sections[section] = [];
        var bars = lines.TryGetValue(voice, out var begun) ? begun : lines[voice] = [];
        bars.AddRange(text.Trim('|').Split('|'));
    }

    /// <summary>Places the sections one after another and turns every sign into notes.</summary>
    public void Arrange()
    {
        var start = 0.0;
        foreach (var lines in form.Select(name => sections[name]))
        {
            var bars = lines.Values.Max(line => line.Count);
            var beats = meter > 0 ? meter : lines.Values.Max(line => Words(line[0]).Length);
            foreach (var (name, line) in lines.OrderBy(line => line.Key != "chords"))
            {
                for (var bar = 0; bar < bars; bar++)
                {
                    var signs = Words(line[bar % line.Count]);
                    for (var i = 0; i < signs.Length; i++)
                    {
                        var step = meter > 0 ? (double)meter / signs.Length : 1;
                        ReadSign(name, signs[i], start + bar * beats + i * step, step);
                    }
                }
            }
            start += bars * beats;
        }
        Length = start * secondsPerBeat;
    }

    void ReadSign(string name, string sign, double start, double step)
    {
        if (name == "chords")
        {
            if (sign == "-") return;
            var root = Regex.Match(sign, "^[A-G][#b]?").Value;
            chords.Add(new Chord(start, sign, [.. Chords[sign[root.Length..]].Select(tone => PitchOf(root + "4") + tone)]));
            return;
        }

        var voice = voices.TryGetValue(name, out var known) ? known : voices[name] = new Voice(name, 0, 0, 60);
        var notes = voice.Notes;
        if (sign == "-")
        {
            for (var i = notes.Count - 1; i >= 0 && notes[i].End > start - 0.001; i--)
                notes[i] = notes[i] with { Length = notes[i].Length + step };
        }
        else if (sign != ".")
        {
            var force = sign.EndsWith('!') ? 1 : sign.EndsWith('?') ? 0.45 : 0.72;
            foreach (var tone in sign.TrimEnd('!', '?').Split('+'))
            {
                var ends = tone.Split('>').Select(end => PitchOf(end, voice, start)).ToArray();
                notes.Add(new Note(start, step, ends[0], ends[^1], force));
            }
        }
    }

    /// <summary>E5 is a pitch, x a stroke without one, and 1 3 5 7 are notes of the chord, as low as the voice's floor allows.</summary>
    int PitchOf(string sign, Voice voice, double beat)
    {
        if (sign == "x") return 60;
        if (!char.IsDigit(sign[0])) return PitchOf(sign);
        var tones = chords.Last(chord => chord.Start <= beat + 0.001).Pitches;
        var tone = tones[(sign[0] - '1') / 2 % tones.Length];
        return (int)voice.Floor + ((tone - (int)voice.Floor) % 12 + 12) % 12
            + 12 * (sign.Count(c => c == '\'') - sign.Count(c => c == ','));
    }

    static int PitchOf(string name) =>
        12 * (name[^1] - '0' + 1) + "C D EF G A B".IndexOf(name[0]) + (name[1] == '#' ? 1 : name[1] == 'b' ? -1 : 0);

    /// <summary>Beats to seconds. Swing moves the second half of each beat back.</summary>
    public double SecondsAt(double beat)
    {
        var part = beat - Math.Floor(beat);
        return secondsPerBeat * (Math.Floor(beat) + (part < 0.5 ? part * 2 * swing : swing + (part - 0.5) * 2 * (1 - swing)));
    }

    /// <summary>Checks the harmony: long notes on strong beats belong to the chord, and no two long notes are a semitone apart.</summary>
    public IEnumerable<string> Complaints()
    {
        if (!IsMusic) yield break;
        var all = voices.Values.Where(voice => voice.Instrument is not ("wood" or "drum" or "shaker" or "snap"))
            .SelectMany(voice => voice.Notes.Select(note => (voice.Name, Note: note))).ToList();
        foreach (var (name, note) in all.Where(item => item.Note.Length >= 1))
        {
            var place = $"bar {(int)note.Start / meter + 1}: {name} {note.Pitch}";
            var chord = chords.Last(chord => chord.Start <= note.Start);
            if (note.Start % (meter == 4 ? 2 : meter) == 0 && chord.Pitches.All(tone => (tone - note.Pitch) % 12 != 0))
                yield return $"{place} is not in {chord.Name}";
            foreach (var (other, high) in all.Where(item => item.Note.Pitch - note.Pitch is 1 or 13))
                if (Math.Min(high.End, note.End) - Math.Max(high.Start, note.Start) >= 1)
                    yield return $"{place} rubs against {other} {high.Pitch}";
        }
    }

    static string[] Words(string text) => text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
}

/// <summary>A random generator that gives the same numbers for the same seed.</summary>
sealed class Dice(string seed)
{
    ulong state = seed.Aggregate(14695981039346656037UL, (hash, c) => (hash ^ c) * 1099511628211UL);

    /// <summary>A number between -1 and 1, evenly distributed.</summary>
    public double Roll()
    {
        state ^= state << 13;
        state ^= state >> 7;
        state ^= state << 17;
        return (state >> 11) / (double)(1UL << 52) - 1;
    }
}

/// <summary>A filter whose frequency may move while it runs.</summary>
sealed class Filter
{
    double first, second;

    public (double Low, double Band) Run(double input, double hz, double q)
    {
        var g = Math.Tan(Math.PI * Math.Min(hz, 20000) / Studio.Rate);
        var band = (first + g * (input - second)) / (1 + g * (g + 1 / q));
        var low = second + g * band;
        first = 2 * band - first;
        second = 2 * low - second;
        return (low, band / q);
    }
}

/// <summary>The instruments. Each turns one note into samples that begin and end at zero.</summary>
static class Orchestra
{
    const double Rate = Studio.Rate;

    /// <summary>
    /// A partial of a struck body: its frequency relative to the note's, its level, and its ring time relative to the first
    /// partial's.
    /// </summary>
    readonly record struct Mode(double Ratio, double Level, double Ring);

    static readonly Mode[] Marimba = [new(1, 1, 1), new(1.004, 0.3, 0.8), new(2.01, 0.05, 0.4), new(3.94, 0.3, 0.34), new(9.6, 0.13, 0.13),
        new(0.37, 0.16, 0.05)];
    static readonly Mode[] Kalimba = [new(1, 1, 1), new(1.0025, 0.35, 0.85), new(2.004, 0.24, 0.55), new(3.01, 0.1, 0.4),
        new(5.9, 0.16, 0.13), new(0.41, 0.14, 0.05)];
    static readonly Mode[] Bell = [new(1, 1, 1), new(1.003, 0.4, 0.9), new(2.76, 0.22, 0.4), new(5.4, 0.07, 0.15)];
    static readonly Mode[] Wood = [new(1, 1, 1), new(1.52, 0.5, 0.7), new(2.41, 0.3, 0.5), new(3.9, 0.12, 0.3)];
    static readonly Mode[] Brick = [new(1, 0.6, 1), new(1.63, 1, 0.8), new(2.37, 0.7, 0.6), new(3.31, 0.45, 0.5), new(0.21, 0.9, 1.6)];
    static readonly Mode[] Bass = [new(1, 1, 1), new(2, 0.34, 0.6), new(3, 0.12, 0.4), new(4, 0.04, 0.3)];

    /// <summary>A nylon string, plucked at a fifth of its length.</summary>
    static readonly Mode[] Nylon = [.. Enumerable.Range(1, 12).Select(n =>
        new Mode(n * Math.Sqrt(1 + 0.00012 * n * n), Math.Sin(n * Math.PI / 5) / Math.Pow(n, 1.55), 1 / (1 + 0.09 * n * n)))];

    /// <summary>High notes of the kit's scale, for glittering sounds.</summary>
    static readonly int[] Sparks = [84, 86, 88, 91, 93, 96, 98, 100, 103];

    public static float[] Play(string instrument, Note note, Dice dice) => instrument switch
    {
        "marimba" => Struck(note, dice, Marimba, ring: 0.95, touch: 0.22, touchHz: 1100),
        "kalimba" => Struck(note, dice, Kalimba, ring: 1.7, touch: 0.12, touchHz: 2600),
        "bell" => Struck(note, dice, Bell, ring: 1.9, touch: 0.03, touchHz: 5000),
        "pluck" => Struck(note, dice, Nylon, ring: 1.8, touch: 0.05, touchHz: 1500, damp: 0.12),
        "bass" => Struck(note, dice, Bass, ring: 1.1, touch: 0.04, touchHz: 500, damp: 0.07, soft: 0.006),
        "wood" => Struck(note with { Pitch = note.Pitch + 24, EndPitch = 0 }, dice, Wood, ring: 0.13, touch: 0.12, touchHz: 2500),
        "brick" => Struck(note with { Pitch = note.Pitch + 27, EndPitch = 0 }, dice, Brick, ring: 0.075, touch: 0.5, touchHz: 3800),
        "drum" => Blown(note with { Pitch = 55, EndPitch = 42, Length = 0.06 }, dice, [1, 0.3, 0.1], attack: 0.002, release: 0.13,
            breath: 0.15),
        "flute" => Blown(note, dice, [1, 0.16, 0.07, 0.02], attack: 0.05, release: 0.09, vibrato: 0.12, breath: 0.05),
        "voice" => Blown(note, dice, [1, 0.45, 0.2, 0.1, 0.04], attack: 0.012, release: 0.06, vibrato: 0.05, breath: 0.02),
        "bird" => Blown(note, dice, [1, 0.05], attack: 0.012, release: 0.03, vibrato: 0.5, breath: 0.01),
        "pad" => Pad(note, dice),
        "shaker" => Air(note with { Pitch = 115, EndPitch = 117, Length = 0.035 }, dice, q: 1.4, attack: 0.018, release: 0.05),
        "snap" => Air(note with { Pitch = 93, EndPitch = 90, Length = 0.004 }, dice, q: 2.2, attack: 0.001, release: 0.05),
        "air" => Air(note with { Length = note.Length * 0.3 }, dice, q: 1.6, attack: note.Length * 0.3, release: note.Length * 0.7),
        "wind" => Air(note, dice, q: 0.6, attack: 2, release: 2, gusts: 7),
        "crackle" => Scatter(note, dice, perSecond: 260, _ => note.Pitch + 32 + 18 * dice.Roll(), Wood, ring: 0.012, touch: 0.7),
        "glitter" => Scatter(note, dice, perSecond: 26, along => Sparks[(int)(along * 5 + 2 + 2 * dice.Roll())], Bell, ring: 0.9,
            touch: 0.02),
        _ => throw new ArgumentException($"Nobody plays the {instrument}."),
    };

    /// <summary>Bars, tines, strings and blocks: partials that fade, high ones first, and the noise of the mallet or finger.</summary>
    static float[] Struck(Note note, Dice dice, Mode[] body, double ring, double touch, double touchHz, double damp = 0,
        double soft = 0.0012)
    {
        var full = ring * Math.Pow(440 / note.Hz, 0.45);
        var held = damp > 0 ? Math.Min(full, note.Length + 4 * damp) : full;
        var sound = new float[(int)(held * Rate) + 64];
        foreach (var mode in body.Where(mode => mode.Ratio * note.Hz < 17000))
        {
            // A damped sine by recurrence: 60 dB down after the ring time.
            var fade = Math.Exp(-6.9 / (full * mode.Ring * Rate));
            var turn = 2 * Math.PI * mode.Ratio * note.Hz / Rate;
            var (last, next, factor) = (0.0, Math.Sin(turn), 2 * fade * Math.Cos(turn));
            var level = mode.Level * note.Force * (mode.Ratio > 1.5 ? 0.4 + note.Force * 0.8 : 1);
            for (var i = 0; i < sound.Length; i++)
            {
                sound[i] += (float)(level * last);
                (last, next) = (next, factor * next - fade * fade * last);
            }
        }

        var skin = new Filter();
        for (var i = 0; i < Math.Min(sound.Length, Rate * 0.03); i++)
            sound[i] += (float)(touch * note.Force * 3 * Math.Exp(-i / (0.004 * Rate)) * skin.Run(dice.Roll(), touchHz, 0.9).Band);
        for (var i = 0; i < sound.Length; i++)
        {
            var seconds = i / Rate;
            var hand = damp > 0 && seconds > note.Length ? Math.Exp(-(seconds - note.Length) / damp * 2) : 1;
            sound[i] *= (float)(hand * (1 - Math.Exp(-seconds / soft)) * Math.Min(1, (sound.Length - 1 - i) / (0.004 * Rate)));
        }
        return sound;
    }

    /// <summary>Tones that last as long as they are blown, and may glide.</summary>
    static float[] Blown(Note note, Dice dice, double[] partials, double attack, double release, double vibrato = 0, double breath = 0)
    {
        var sound = new float[(int)((note.Length + release) * Rate)];
        var lips = new Filter();
        double phase = 0, wave = 4.9 + 0.4 * dice.Roll();
        for (var i = 0; i < sound.Length; i++)
        {
            var seconds = i / Rate;
            var sway = vibrato * Math.Clamp((seconds - 0.25) * 3, 0, 1) * Math.Sin(2 * Math.PI * wave * seconds);
            var hz = note.HzAt(seconds / note.Length) * Math.Pow(2, sway / 12);
            phase += 2 * Math.PI * hz / Rate;
            var tone = breath * 2 * lips.Run(dice.Roll(), hz * 1.5, 2).Band;
            for (var n = 0; n < partials.Length; n++) tone += partials[n] * Math.Sin(phase * (n + 1));
            sound[i] = (float)(tone * note.Force * Swell(seconds, note.Length, attack, release) * (1 + sway * 0.5));
        }
        return sound;
    }

    /// <summary>Three soft voices a few cents apart.</summary>
    static float[] Pad(Note note, Dice dice)
    {
        var attack = Math.Min(0.7, note.Length * 0.5);
        var parts = new[] { -0.06, 0.0, 0.07 }.Select(cents =>
            Blown(note with { Pitch = note.Pitch + cents, EndPitch = note.EndPitch + cents }, dice, [0.3, 0.09, 0.04, 0.015], attack,
                release: 0.9, vibrato: 0.04)).ToList();
        return [.. parts[0].Select((sample, i) => sample + parts[1][i] + parts[2][i])];
    }

    /// <summary>Noise through a filter that moves from the first pitch to the last.</summary>
    static float[] Air(Note note, Dice dice, double q, double attack, double release, int gusts = 0)
    {
        var sound = new float[(int)((note.Length + release) * Rate)];
        var (first, second) = (new Filter(), new Filter());
        for (var i = 0; i < sound.Length; i++)
        {
            var seconds = i / Rate;
            var gust = gusts > 0 ? Math.Sin(2 * Math.PI * gusts * seconds / note.Length)
                + Math.Sin(2 * Math.PI * (gusts - 4) * seconds / note.Length + 1) : 0;
            var hz = note.HzAt(i / (double)sound.Length) * Math.Pow(2, gust * 0.15);
            var noise = second.Run(first.Run(dice.Roll(), hz, q).Band, hz, q).Band;
            sound[i] = (float)(3 * noise * note.Force * (1 + 0.16 * gust) * Swell(seconds, note.Length, attack, release));
        }
        return sound;
    }

    /// <summary>Many small strokes, thinning out towards the end.</summary>
    static float[] Scatter(Note note, Dice dice, double perSecond, Func<double, double> pitch, Mode[] body, double ring, double touch)
    {
        var sound = new float[(int)((note.Length + 1.2) * Rate)];
        for (var seconds = 0.0; seconds < note.Length; seconds += (1 + 0.8 * dice.Roll()) / perSecond)
        {
            var along = seconds / note.Length;
            var force = note.Force * (0.6 + 0.4 * dice.Roll()) * Math.Pow(1 - along, 0.7);
            var stroke = Struck(new Note(0, 0, pitch(along), 0, force), dice, body, ring, touch, touchHz: 5500);
            var start = (int)(seconds * Rate);
            for (var i = 0; i < stroke.Length && start + i < sound.Length; i++) sound[start + i] += stroke[i];
        }
        return sound;
    }

    /// <summary>A volume envelope of quarter sine waves, so that two overlapping sounds keep the same power.</summary>
    static double Swell(double seconds, double length, double attack, double release) =>
        Math.Sin(Math.PI / 2 * Math.Clamp(seconds / attack, 0, 1)) * Math.Cos(Math.PI / 2 * Math.Clamp((seconds - length) / release, 0, 1));
}

/// <summary>Mixes the voices, adds the room, sets the loudness and writes the file.</summary>
static class Studio
{
    public const int Rate = 44100;

    /// <summary>LUFS (effects: the loudest 0.4 s; music and ambience: the whole) and the highest peak in dB.</summary>
    static readonly Dictionary<string, (double Loudness, double Peak)> Groups = new()
    {
        ["small"] = (-27, -9), ["button"] = (-23, -7), ["event"] = (-20, -6), ["fanfare"] = (-17, -5),
        ["music"] = (-25, -9), ["ambience"] = (-37, -22),
        ["film"] = (-14, -1),
    };

    public static float[][] Record(Score score)
    {
        var length = (int)Math.Round(score.Length * Rate);
        var takes = score.Voices.SelectMany(voice => Perform(score, voice)).ToList();
        var frames = Math.Max(length, takes.Max(take => take.Start + take.Sound.Length)) + Rate;
        float[][] sides = [new float[frames], new float[frames]];
        foreach (var (voice, start, sound) in takes)
        {
            var gain = Math.Pow(10, voice.Level / 20);
            var (left, right) = (gain * Math.Cos((voice.Place + 1) * Math.PI / 4), gain * Math.Sin((voice.Place + 1) * Math.PI / 4));
            for (var i = 0; i < sound.Length; i++)
            {
                sides[0][start + i] += (float)(left * sound[i]);
                sides[1][start + i] += (float)(right * sound[i]);
            }
        }
        AddRoom(sides, score.Room);
        return [.. sides.Select(side => score.Loops ? Wrap(side, length) : side)];
    }

    /// <summary>
    /// In music, small random differences in time and volume make notes sound played by hand; notes off the beat are softer.
    /// </summary>
    static IEnumerable<(Voice Voice, int Start, float[] Sound)> Perform(Score score, Voice voice)
    {
        var dice = new Dice(score.Name + voice.Name);
        foreach (var note in voice.Notes)
        {
            var start = score.SecondsAt(note.Start);
            var played = note with { Start = start, Length = score.SecondsAt(note.End) - start };
            if (score.IsMusic)
            {
                var weight = (note.Start % 1 == 0 ? 1 : 0.87) * (1 + 0.13 * dice.Roll());
                played = played with { Start = start + 0.008 + 0.007 * dice.Roll(), Force = note.Force * weight };
            }
            yield return (voice, (int)(played.Start * Rate), Orchestra.Play(voice.Instrument, played, dice));
        }
    }

    /// <summary>Adds what rings on after the end of a loop to its beginning, so that the seam cannot be heard.</summary>
    static float[] Wrap(float[] side, int length)
    {
        var loop = new float[length];
        for (var i = 0; i < side.Length; i++) loop[i % length] += side[i];
        return loop;
    }

    /// <summary>The echo of a small wooden room: eight delay lines that feed each other and lose their treble.</summary>
    static void AddRoom(float[][] sides, double amount)
    {
        int[] lengths = [887, 1031, 1187, 1327, 1489, 1637, 1801, 1973], blurs = [131, 149, 271, 293, 419, 443];
        var lines = lengths.Select(length => new double[length]).ToArray();
        var smears = blurs.Select(length => new double[length]).ToArray();
        var inputs = new double[2];
        var echoes = new double[8];
        var dull = new double[8];
        var thin = new double[2];
        for (var i = 0; i < sides[0].Length; i++)
        {
            (inputs[0], inputs[1]) = (sides[0][i], sides[1][i]);
            for (var n = 0; n < 6; n++)
            {
                // Each pass spreads one sharp echo into a short row of soft ones.
                var (old, fresh) = (smears[n][i % blurs[n]], inputs[n % 2]);
                smears[n][i % blurs[n]] = fresh + 0.6 * old;
                inputs[n % 2] = old - 0.6 * smears[n][i % blurs[n]];
            }
            for (var n = 0; n < 8; n++) echoes[n] = lines[n][i % lengths[n]];
            var shared = echoes.Sum() / 4;
            for (var n = 0; n < 8; n++)
            {
                dull[n] += 0.55 * (echoes[n] - shared - dull[n]);
                lines[n][i % lengths[n]] = dull[n] * Math.Pow(10, -3.0 * lengths[n] / (0.75 * Rate)) + inputs[n % 2];
            }
            for (var side = 0; side < 2; side++)
            {
                var wet = echoes[side] - echoes[side + 2] + echoes[side + 4] - echoes[side + 6];
                thin[side] += 0.025 * (wet - thin[side]);
                sides[side][i] += (float)(amount * (wet - thin[side]));
            }
        }
    }

    /// <summary>Brings a sound to its group's loudness, and cuts off the inaudible end of an effect.</summary>
    public static (double Loudness, double Peak) Master(float[][] sound, Score score)
    {
        var (loudness, highest) = Groups[score.Group];
        var ceiling = Math.Pow(10, highest / 20);
        var most = 1.4 * ceiling / sound.Max(side => side.Max(Math.Abs));
        var factor = (float)Math.Min(most, Math.Pow(10, (loudness - Loudness(sound, score.CountsAsWhole)) / 20));
        if (!score.Loops)
        {
            var end = 1 + sound.Max(side => Array.FindLastIndex(side, sample => Math.Abs(sample * factor) > 0.0006));
            for (var n = 0; n < sound.Length; n++)
            {
                Array.Resize(ref sound[n], end);
                for (var i = 1; i <= Math.Min(end, Rate / 20); i++) sound[n][end - i] *= i / (Rate / 20f);
            }
        }
        foreach (var side in sound) for (var i = 0; i < side.Length; i++) side[i] = (float)Round(side[i] * factor, ceiling);
        return (Loudness(sound, score.CountsAsWhole), 20 * Math.Log10(sound.Max(side => side.Max(Math.Abs))));
    }

    /// <summary>Compresses samples above 60 % of the ceiling, so that no peak exceeds it.</summary>
    static double Round(double sample, double ceiling)
    {
        var (knee, above) = (0.6 * ceiling, Math.Abs(sample) - 0.6 * ceiling);
        return above <= 0 ? sample : Math.Sign(sample) * (knee + (ceiling - knee) * Math.Tanh(above / (ceiling - knee)));
    }

    /// <summary>Loudness after ITU-R BS.1770 in LUFS: of the whole, or of the loudest 0.4 s.</summary>
    static double Loudness(float[][] sound, bool whole)
    {
        const int Block = Rate * 2 / 5;
        var energy = new double[sound[0].Length + 1];
        foreach (var side in sound)
        {
            var (head, chest) = (new Filter(), new Filter());
            for (var i = 0; i < side.Length; i++)
            {
                var (low, band) = head.Run(side[i], 1681.97, 0.70718);
                var heard = low + 1.25872 * band + 1.58486 * (side[i] - low - band);
                (low, band) = chest.Run(heard, 38.1355, 0.50033);
                energy[i + 1] += Math.Pow(heard - low - band, 2);
            }
        }
        for (var i = 1; i < energy.Length; i++) energy[i] += energy[i - 1];
        var power = whole ? energy[^1] / sound[0].Length
            : Enumerable.Range(0, energy.Length).Max(i => energy[Math.Min(i + Block, energy.Length - 1)] - energy[i]) / Block;
        return -0.691 + 10 * Math.Log10(power + 1e-12);
    }

    public static void Save(float[][] sound, Score score, string file)
    {
        var format =
            $"-v error -y -f f32le -ar {Rate} -ac 2 -i - -c:a libvorbis -q:a {(score.IsMusic ? 4 : 5)} " +
                $"-flags:a +bitexact -fflags +bitexact";
        using var ffmpeg = Process.Start(new ProcessStartInfo("ffmpeg", [.. format.Split(' '), file]) { RedirectStandardInput = true })!;
        using (var pipe = new BinaryWriter(new BufferedStream(ffmpeg.StandardInput.BaseStream, 1 << 16)))
            for (var i = 0; i < sound[0].Length; i++) foreach (var side in sound) pipe.Write(side[i]);
        ffmpeg.WaitForExit();
        if (ffmpeg.ExitCode != 0) throw new IOException($"ffmpeg could not write {file}.");
    }
}
