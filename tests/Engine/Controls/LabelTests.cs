using System.Numerics;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using Engine.Tests.Layout;

namespace Engine.Tests.Controls;

public sealed class LabelTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly Sheet sheet = new(400, 200);
    private readonly Label label;

    public LabelTests()
    {
        label = new SceneObject("text", Canvas.New("screen").Object).Add<Label>();
        label.Rect.Pin(Vector2.Zero, Vector2.Zero, new(400, 100));
    }

    public void Dispose()
    {
        sheet.Dispose();
        run.Dispose();
    }

    [Theory]
    [InlineData("plain", "plain")]
    [InlineData("a<b>b</b>c", "a|b:b|c")]
    [InlineData("<color=red>r</color><color=#00FF0080>g<b>h</b></color>x", "r:FF0000FF|g:00FF0080|h:b:00FF0080|x")]
    [InlineData("one<br>two <link=\"a b\">here</link>", "one|\n|two |here:@a b")]
    [InlineData("1 < 2, <i>kept</i>, <color=nothing>, <", "1 < 2, <i>kept</i>, <color=nothing>, <")]
    [InlineData("</b></color>odd<b>", "odd")]
    public void Markup_knows_its_tags_and_leaves_the_rest(string text, string expected) =>
        Assert.Equal(expected, string.Join('|', Markup.Read(text).Select(piece =>
            piece.Text + (piece.Bold ? ":b" : "") + (piece.Color is { } color ? $":{color}" : "")
                + (piece.Link is { } link ? $":@{link}" : ""))));

    [Fact]
    public void Text_is_shown_as_it_is()
    {
        label.Text = "<b>x</b>";
        var asText = label.DrawnWidth;
        label.Markup = "<b>x</b>";
        Assert.True(label.DrawnWidth < asText / 3);
    }

    [Fact]
    public void Characters_that_the_font_lacks_come_from_its_fallbacks_in_their_order()
    {
        var japanese = new Font("Noto Sans CJK JP");
        var font = new Font("Quicksand", japanese);
        Assert.False(font.Has('直'));
        Assert.Equal("Noto Sans CJK JP", font.FaceFor('直', 500)!.FamilyName);

        label.Font = font;
        label.Text = "直直直";
        label.Size = 40;
        label.Wraps = false;
        sheet.Draw();
        Assert.Equal(120, label.DrawnWidth, 1);
        var first = Ink();
        font.Fallbacks = [new("Noto Sans CJK SC"), japanese];
        sheet.Draw();
        Assert.NotEqual(first, Ink()); // the same character has another shape in Chinese
    }

    private int Ink()
    {
        var ink = new HashCode();
        for (var y = 0; y < 100; y += 2)
            for (var x = 0; x < 120; x += 2) ink.Add(sheet[x, y]);
        return ink.ToHashCode();
    }

    [Fact]
    public void A_text_shrinks_between_its_limits_until_it_fits()
    {
        label.Text = "a rather long line of text";
        label.Size = 56;
        label.SmallestSize = 6;
        label.Wraps = false;
        Assert.True(label.Fits);
        Assert.InRange(label.ShownSize, 20, 50);
        Assert.True(label.DrawnWidth > 380);

        label.Rect.SetWidth(20);
        Assert.Equal((6, false), (label.ShownSize, label.Fits));
        label.Rect.SetWidth(2000);
        Assert.Equal(56, label.ShownSize);
    }

    [Theory]
    [InlineData("The right one is on the front of your building instructions.", 2)]
    [InlineData("正しいコードは、組み立て説明書の表紙にあります。", 2)]
    [InlineData("Donaudampfschifffahrtsgesellschaft an", 2)]
    public void Centred_lines_are_about_as_long_as_each_other_but_words_stay_whole(string text, int lines)
    {
        (label.Text, label.Size) = (text, 20);
        label.Rect.SetWidth(label.PreferredSize(text).X - 12);
        var (uneven, width) = (label.DrawnWidth, label.Rect.Width);
        label.Align = TextAlign.Centre;
        Assert.Equal(lines, label.LineCount);
        if (text.StartsWith("Donau", StringComparison.Ordinal)) Assert.Equal(uneven, label.DrawnWidth);
        else Assert.InRange(label.DrawnWidth, width / 2, width * 0.62f);
    }

    [Theory]
    [InlineData("Pelto a besoin d’une mise à jour", 2, 0.5f, 0.8f)]
    [InlineData("Halte deine Figur nah heran und versuch es noch mal", 2, 0.5f, 0.8f)]
    [InlineData("A line that ends where its writer wants\nit to", 2, 1, 1)]
    public void No_short_last_line_is_left_unless_the_text_asks_for_it(string text, int lines, float least, float most)
    {
        (label.Text, label.Size) = (text, 20);
        var whole = label.PreferredSize(text).X;
        label.Rect.SetWidth(text.Contains('\n') ? whole : whole - 12);
        Assert.Equal(lines, label.LineCount);
        Assert.InRange(label.DrawnWidth / label.Rect.Width, least - 0.01f, most);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Korean_words_stay_whole_however_narrow_the_text_is(bool hasEvenLines)
    {
        const string text = "피규어는 발걸음을 모두 느껴요. 살살 걸으면서 이 화면의 파수꾼을 지켜봐요.";
        for (var width = 130; width < 700; width += 15)
        {
            using var layout = new TextLayout([new(text[..20]), new(text[20..], Bold: true)],
                new(Font.Standard, 24, 400, 1, hasEvenLines), width);
            for (var line = 0; line < layout.LineCount - 1; line++)
            {
                var end = layout.SignAt(10_000, (line + 0.5f) * layout.LineHeight);
                Assert.True(text[end] == ' ' || text[end - 1] == ' ', $"{width}: {text[..end]}|{text[end..]}");
            }
        }
    }

    [Fact]
    public void Lines_end_after_a_hyphen_only_between_long_words()
    {
        const string text = "Look under “For grown-ups”, or send an e-mail to the Wolkenschloss-Drachen.";
        var ends = new HashSet<string>();
        for (var width = 220; width < 900; width += 10)
        {
            using var layout = new TextLayout([new(text)], new(Font.Standard, 24, 400, 1), width);
            for (var line = 0; line < layout.LineCount - 1; line++)
                ends.Add(text[..layout.SignAt(10_000, (line + 0.5f) * layout.LineHeight)].Split(' ')[^1]);
        }
        Assert.Equal(["Wolkenschloss-"], ends.Where(static end => end.EndsWith('-')));
    }

    /// <summary>In the test data, "|" stands where a line breaks.</summary>
    [Theory]
    [InlineData("このセットはもう|持っています", 12.5f, true)]
    [InlineData("正しいコードは、|組み立て説明書の|表紙にあります。", 9.5f, true)]
    [InlineData("ログインして友だちに|シェアしよう", 12.5f, false)]
    [InlineData("このセットを|はずす？", 8.5f, true)]
    [InlineData("コレクションが|できました", 8.5f, true)]
    [InlineData("うまくいきま|せんでした", 10.5f, false)] // one word that does not fit, yet no line holds a single character
    [InlineData("我们已经给大|人发了邮件", 10.5f, false)]
    [InlineData("还有别的套装吗？|在这里添加！", 12.5f, false)]
    [InlineData("它会从你的主页消失，|标记和视频也一样。", 15.5f, true)]
    [InlineData("インターネットに|つながっていないよ", 9.5f, true)]
    [InlineData("ヴァルノを|もういちどつなごう", 12.5f, false)]
    [InlineData("ログインすると、|コインもセットも|なくならないよ", 9, false)]
    [InlineData("シェアしたしゃしんは、|そのままだよ。おうちの|人が、「おうちの方へ」の|「シェアした写真」で、|見えなくできるよ。", 13, false)]
    [InlineData("Tu as un autre set\u00A0?| Ajoute-le ici\u00A0!", 10.5f, true)]
    [InlineData("Oh! Das ist ein |anderer Code", 10.5f, true)] // the first sentence is too short for a line of its own
    public void Lines_end_where_readers_pause(string text, float signs, bool hasEvenLines)
    {
        const int size = 20;
        using var layout = new TextLayout([new(text.Replace("|", "", StringComparison.Ordinal))],
            new(Font.Standard, size, 400, 1, hasEvenLines), signs * size);
        var shown = text.Replace("|", "", StringComparison.Ordinal);
        for (var line = layout.LineCount - 2; line >= 0; line--)
            shown = shown.Insert(layout.SignAt(10_000, (line + 0.5f) * layout.LineHeight), "|");
        Assert.Equal(text, shown);
    }

    /// <summary>In a space narrower than a character, each character is a line of its own, and layout still ends.</summary>
    [Theory]
    [InlineData("漢あ", 1)]
    [InlineData("漢あ", 30)]
    [InlineData("あ\nい", 400)]
    public void Japanese_layout_ends_even_without_room_for_a_character(string text, float width)
    {
        foreach (var hasEvenLines in (bool[])[false, true])
        {
            using var layout = new TextLayout([new(text)], new(Font.Standard, 24, 400, 1, hasEvenLines), width);
            Assert.Equal(2, layout.LineCount);
        }
    }

    /// <summary>Japanese breaks between any two signs, but not within the foreign words that it writes in katakana.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Katakana_words_stay_whole_where_they_fit_and_no_character_is_lost(bool hasEvenLines)
    {
        const string text = "ログインすると、コインと「フィギュア」を保存できるよ。セット・アプリ\n";
        for (var width = 170; width < 700; width += 15)
        {
            using var layout = new TextLayout([new(text[..10]), new(text[10..13], Link: "coins"), new(text[13..])],
                new(Font.Standard, 24, 400, 1, hasEvenLines), width);
            var from = 0;
            for (var line = 0; line < layout.LineCount - 2; line++)
            {
                var middle = (line + 0.5f) * layout.LineHeight;
                var end = layout.SignAt(10_000, middle);
                Assert.False(text[end - 1] is 'フ' or 'ィ' or 'ギ' or 'ュ' or 'コ' or 'イ' or 'ロ' or 'グ' or 'セ' or 'ッ' or '「',
                    $"{width}: {text[from..end]}|{text[end..]}");
                Assert.Equal((0, line + 1), layout.CaretAt(end));
                from = end;
            }
            var (x, at) = layout.CaretAt(10);
            Assert.Equal("coins", layout.LinkAt(x + 5, (at + 0.5f) * layout.LineHeight, layout.Width, 0));
        }
        using var unbroken = new TextLayout([new("コインを\nあつめよう")], new(Font.Standard, 24, 400, 1, hasEvenLines), width: null);
        Assert.Equal(2, unbroken.LineCount);
        using var narrow = new TextLayout([new("フィギュア")], new(Font.Standard, 24, 400, 1), 60);
        Assert.InRange(narrow.LineCount, 2, 4);
    }

    [Theory]
    [InlineData("Wunderbares Wolkenschloss mit vielen Drachen und noch mehr Rittern")]
    [InlineData("すばらしい雲のお城とたくさんのドラゴンとそれよりもっと多い騎士たちのいる大きな山")]
    public void A_single_line_that_is_too_long_ends_in_dots(string text)
    {
        label.Size = 40;
        label.SmallestSize = 20;
        label.Wraps = false;
        label.Text = text;
        Assert.False(label.Fits);
        label.EndsInDots = true;
        for (var again = 0; again < 2; again++) Assert.InRange(label.DrawnWidth, label.Rect.Width * 0.85f, label.Rect.Width);
        Assert.Equal((1, true), (label.LineCount, label.Fits));
        label.Text = "Kurz";
        Assert.Equal(40, label.ShownSize);
    }

    [Fact]
    public void Links_are_found_where_they_are_drawn()
    {
        (label.Markup, label.Align, label.Stand) = ("read <link=terms>the terms</link>", TextAlign.Right, TextStand.Top);
        Assert.Equal("terms", label.LinkAt(new(395, 90)));
        Assert.Null(label.LinkAt(new(395, 60)));
        Assert.Null(label.LinkAt(new(400 - label.DrawnWidth + 3, 90)));
        Assert.Null(label.LinkAt(new(10, 90)));
    }

    [Fact]
    public void A_still_text_is_drawn_without_allocating()
    {
        label.Text = "some words, 漢字 and more words that need a second line";
        for (var i = 0; i < 3; i++) sheet.Draw();
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 10; i++) sheet.Draw();
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }
}
