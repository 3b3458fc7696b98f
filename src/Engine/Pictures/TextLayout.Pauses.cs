namespace Engine.Pictures;

/// <summary>Texts of two lines whose first line should end earlier than any width of the text would let it.</summary>
internal sealed partial class TextLayout
{
    /// <summary>Ends the first line with a sentence. Returns false if there is only one, or one is much longer than the other.</summary>
    private bool BreakBetweenSentences(string[] texts, in TextSetting setting) => BreakBefore(BeginsSentence, texts, setting);

    /// <summary>Ends the first line with a word in katakana and its particle, because the next word begins with hiragana too.</summary>
    private bool BreakAfterParticle(string[] texts, in TextSetting setting) => BreakBefore(FollowsParticle, texts, setting);

    /// <summary>Breaks the text before the fitting character that is nearest to its middle, if the lines are about as long then.</summary>
    private bool BreakBefore(Func<int, bool> fits, string[] texts, in TextSetting setting)
    {
        const float shortest = 0.4f;
        if (LineCount != 2 || texts.Any(static text => text.Contains('\n', StringComparison.Ordinal))) return false;
        var (length, width) = (block.CodePoints.Length, block.MaxWidth);
        var sign = Enumerable.Range(0, length).Where(fits).OrderBy(sign => Math.Abs(2 * sign - length)).FirstOrDefault();
        if (sign == 0) return false;
        BreakAt(sign, texts);
        Fill(texts, setting);
        if (LineCount == 2 && block.Lines.Min(static line => line.Width) >= shortest * block.MeasuredWidth) return true;
        Begin(width, setting).CopyTo(texts, 0);
        return false;
    }

    /// <summary>Whether a sentence begins at the character, or after it if it is a space.</summary>
    private bool BeginsSentence(int sign)
    {
        var signs = block.CodePoints;
        if (sign == 0 || sign + 1 >= signs.Length) return false;
        return signs[sign] == ' '
            ? signs[sign - 1] is '.' or '!' or '?' && !char.IsLower((char)signs[sign + 1])
            : signs[sign - 1] is '。' or '！' or '？' && !char.IsPunctuation((char)signs[sign]);
    }

    private bool FollowsParticle(int sign)
    {
        var signs = block.CodePoints;
        return sign >= 2 && IsKatakana(signs[sign - 2]) && signs[sign - 1] is 'を' or 'に' or 'の' or 'は' or 'が' or 'も'
            && IsHiragana(signs[sign]) && signs[sign] is not ('は' or 'も');
    }
}
