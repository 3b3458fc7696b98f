using Topten.RichTextKit;

namespace Engine.Pictures;

/// <summary>Line breaking: only between words, also in languages for which the text library would break anywhere.</summary>
internal sealed partial class TextLayout
{
    /// <summary>The largest number of lines for which a short last line is avoided.</summary>
    private const int MostEvenLines = 4;

    /// <summary>The largest number of lines for which all Japanese words stay whole: each one that moves lays the whole text out again.</summary>
    private const int MostLinesOfWords = 8;

    private bool IsShort => LineCount is > 1 and <= MostEvenLines;

    private void BreakIntoLines(float? width, in TextSetting setting)
    {
        var texts = Begin(width, setting);
        // In a short text a narrower width often keeps all words whole; otherwise words that would be cut move to the next line.
        if (width is null || (setting.HasEvenLines && BreakBetweenSentences(texts, setting))
            || (IsShort && BreakWhereReadersPause(texts, setting.HasEvenLines)) || BreakAfterParticle(texts, setting)) return;
        KeepWordsWhole(texts, setting);
        if (IsShort && (setting.HasEvenLines || EndsInLoneSign() || EndsInShortLine())) MakeLinesEven(setting);
    }

    /// <summary>Passes the texts to the text library, which breaks them into lines, and returns them.</summary>
    private string[] Begin(float? width, in TextSetting setting)
    {
        (block.MaxWidth, block.MaxLines) = (width, setting.MostLines);
        addedBreaks.Clear();
        string[] texts = [.. pieces.Select(static piece => piece.Text)];
        for (var i = 0; i < texts.Length; i++)
        {
            ends[i] = i == 0 ? 0 : ends[i - 1];
            foreach (var _ in texts[i].EnumerateRunes()) ends[i]++;
        }
        Fill(texts, setting);
        return texts;
    }

    /// <summary>
    /// Keeps words whole. The text library breaks Korean and Japanese anywhere, like Chinese. But Korean has words, and so have the foreign
    /// words that Japanese writes in katakana; children read them whole. Other Japanese words do so if that leaves no line half empty.
    /// </summary>
    private void KeepWordsWhole(string[] texts, in TextSetting setting)
    {
        var isJapanese = LineCount <= MostLinesOfWords && IsJapanese(texts);
        while (BreakBeforeCutWord(isJapanese) is { } sign)
        {
            BreakAt(sign, texts);
            Fill(texts, setting);
        }
    }

    private void Fill(string[] texts, in TextSetting setting)
    {
        block.Clear();
        for (var i = 0; i < texts.Length; i++)
        {
            if (texts[i].Length == 0) continue;
            block.AddText(texts[i], new Style
            {
                FontFamily = setting.Font.Family,
                FontSize = setting.Size,
                FontWeight = pieces[i].Bold ? Math.Max(700, setting.Weight) : setting.Weight,
            });
        }
        block.Layout();
    }

    /// <summary>
    /// Returns the index of the space or character before which a line must end to keep the next word whole; null if no word is cut or the
    /// word is wider than a line.
    /// </summary>
    private int? BreakBeforeCutWord(bool isJapanese)
    {
        var signs = block.CodePoints;
        for (var line = 0; line < block.Lines.Count - 1; line++)
        {
            var (start, at) = (block.Lines[line].Start, block.Lines[line].End - 1);
            if (!CutsWord(line))
            {
                if (!isJapanese || !CutsJapaneseWord(line)) continue;
                start = (start + at) / 2; // a long word would leave much of the line empty
                while (at > start && !EndsJapaneseWord(at)) at--;
            }
            else if (IsKorean(signs[at]) || signs[at] == '-')
            {
                while (at > start && signs[at] != ' ') at--;
            }
            else
            {
                while (at > start && (IsKatakana(signs[at - 1]) || IsOpening(signs[at - 1]))) at--;
            }
            if (at > start) return at;
        }
        return null;
    }

    private bool CutsWord(int line)
    {
        var (last, next) = (block.CodePoints[block.Lines[line].End - 1], block.CodePoints[block.Lines[line].End]);
        return (IsKorean(last) && IsKorean(next)) || (IsKatakana(last) && IsKatakana(next)) || CutsShortPart(line);
    }

    /// <summary>Whether the line ends after a hyphen with a short part before or after it, as in "e-mail" or "grown-ups".</summary>
    private bool CutsShortPart(int line)
    {
        const int shortBeginning = 2, shortEnding = 3;
        var (signs, start, end) = (block.CodePoints, block.Lines[line].Start, block.Lines[line].End);
        if (signs[end - 1] != '-') return false;
        var (before, after) = (0, 0);
        while (end - 2 - before >= start && IsLetter(signs[end - 2 - before])) before++;
        while (end + after < signs.Length && IsLetter(signs[end + after])) after++;
        return before > 0 && after > 0 && (before <= shortBeginning || after <= shortEnding);

        static bool IsLetter(int sign) => sign <= char.MaxValue && char.IsLetter((char)sign);
    }

    private static bool IsKorean(int sign) => sign is >= 0xAC00 and <= 0xD7A3;

    /// <summary>Whether the character is katakana, including the long vowel mark, but not the dot between words.</summary>
    private static bool IsKatakana(int sign) => sign is (>= 0x30A1 and <= 0x30FA) or (>= 0x30FC and <= 0x30FE);

    /// <summary>Replaces a space by a line break, or inserts one before another character.</summary>
    private void BreakAt(int sign, string[] texts)
    {
        var piece = Array.FindIndex(ends, end => sign < end);
        var before = texts[piece].EnumerateRunes().Take(sign - (piece == 0 ? 0 : ends[piece - 1]))
            .Sum(static rune => rune.Utf16SequenceLength);
        var isSpace = texts[piece][before] == ' ';
        texts[piece] = $"{texts[piece][..before]}\n{texts[piece][(isSpace ? before + 1 : before)..]}";
        if (isSpace) return;
        addedBreaks.Add(sign);
        for (; piece < ends.Length; piece++) ends[piece]++;
    }

    /// <summary>
    /// Breaks Japanese between words, and Chinese after punctuation. They have no spaces, and the text library breaks them anywhere, but
    /// children read words whole. Japanese words end where their hiragana endings do; nothing shows where Chinese ones end.
    /// Returns false if the text is in another language, or if no width brings all breaks to such places.
    /// </summary>
    private bool BreakWhereReadersPause(string[] texts, bool hasEvenLines)
    {
        Func<int, bool> cuts;
        if (IsJapanese(texts)) cuts = CutsJapaneseWord;
        else if (texts.Any(static text => text.Any(static sign => IsChinese(sign)))) cuts = CutsChinesePhrase;
        else return false;
        var (lines, wide) = (block.Lines.Count, block.MaxWidth);
        float? found = null;
        // one character cannot shrink
        while (block.Lines.Count == lines && block.MeasuredWidth <= block.MaxWidth && (found is null || hasEvenLines))
        {
            if (!HasBrokenWord() && !Enumerable.Range(0, lines - 1).Any(cuts)) found = block.MaxWidth;
            block.MaxWidth = Math.Min(block.MaxWidth!.Value, block.MeasuredWidth) - 1; // the next width that changes anything
            block.Layout();
        }
        block.MaxWidth = found ?? wide;
        block.Layout();
        return found is not null;
    }

    private bool CutsJapaneseWord(int line) => !EndsJapaneseWord(block.Lines[line].End);

    /// <summary>Whether a Japanese word ends before the character, and a line may.</summary>
    private bool EndsJapaneseWord(int sign)
    {
        const int longVowel = 0x30FC;
        var (before, after) = (block.CodePoints[sign - 1], block.CodePoints[sign]);
        if (after == longVowel || (char.IsPunctuation((char)after) && !IsOpening(after))) return false;
        if (char.IsWhiteSpace((char)before) || before is '、' or '。' or '！' or '？' or '…' or '・') return true;
        // The particle を can only end a word, even if the next word begins with hiragana; お and ご mostly begin one.
        return before == 'を' || FollowsParticle(sign) || (IsHiragana(before) && !IsHiragana(after) && before is not ('お' or 'ご'));
    }

    private bool CutsChinesePhrase(int line)
    {
        var last = (char)block.CodePoints[block.Lines[line].End - 1];
        return !char.IsWhiteSpace(last) && !char.IsPunctuation(last);
    }

    private static bool IsJapanese(string[] texts) => texts.Any(static text => text.Any(static sign => IsHiragana(sign) || IsKatakana(sign)));
    private static bool IsOpening(int sign) => sign is '(' or 0xFF08 or 0x300C or 0x300E;
    private static bool IsChinese(int sign) => sign is >= 0x4E00 and <= 0x9FFF;
    private static bool IsHiragana(int sign) => sign is >= 0x3041 and <= 0x309F;

    /// <summary>Whether the last line holds only one Chinese or Japanese character, perhaps with a full stop.</summary>
    private bool EndsInLoneSign()
    {
        const int firstOfThem = 0x2E80;
        var runs = block.Lines[^1].Runs;
        return runs.Sum(static run => run.Length) <= 2 && runs.Count > 0 && runs[0].Length > 0 && runs[0].CodePoints[0] >= firstOfThem;
    }

    /// <summary>Whether only a short word or two are left for the last line, although the text has no line breaks of its own.</summary>
    private bool EndsInShortLine() =>
        block.Lines[^1].Width < block.MeasuredWidth / 3 && !pieces.Any(static piece => piece.Text.Contains('\n'));

    /// <summary>Narrows the text as far as possible without adding a line, so that no single word is left in the last one.</summary>
    private void MakeLinesEven(in TextSetting setting)
    {
        const float exactness = 8;
        var (lines, wide) = (block.Lines.Count, block.MeasuredWidth);
        var narrow = wide / 2;
        while (wide - narrow > exactness)
        {
            var middle = (narrow + wide) / 2;
            KeepWordsWhole(Begin(middle, setting), setting);
            if (block.Lines.Count == lines && !HasBrokenWord()) wide = middle;
            else narrow = middle;
        }
        KeepWordsWhole(Begin(wide, setting), setting);
    }

    /// <summary>Whether a word is cut because it is wider than the text.</summary>
    private bool HasBrokenWord()
    {
        const int firstOfLettersThatAreWords = 0x1100;
        for (var line = 0; line < block.Lines.Count - 1; line++)
        {
            if (CutsWord(line)) return true;
            var last = block.CodePoints[block.Lines[line].End - 1];
            if (last < firstOfLettersThatAreWords && last != '-' && !char.IsWhiteSpace((char)last)) return true;
        }
        return false;
    }
}
