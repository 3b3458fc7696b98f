using Engine.Maths;
using Engine.Pictures;

namespace Engine.Controls;

/// <summary>Parses &lt;b&gt;, &lt;br&gt;, &lt;color=…&gt; and &lt;link=…&gt; with their closing tags. Everything else stays text.</summary>
internal static class Markup
{
    public static List<TextPiece> Read(string text)
    {
        var pieces = new List<TextPiece>();
        var (openBold, openColors, openLinks) = (0, new Stack<Color>(), new Stack<string>());
        var from = 0;
        for (var at = text.IndexOf('<'); at >= 0; at = at + 1 < text.Length ? text.IndexOf('<', at + 1) : -1)
        {
            var end = text.IndexOf('>', at);
            if (end < 0) break;
            var tag = text[(at + 1)..end];
            var equals = tag.IndexOf('=');
            var value = equals < 0 ? "" : tag[(equals + 1)..].Trim('"', '\'', ' ');
            var name = (equals < 0 ? tag : tag[..equals]).Trim().ToLowerInvariant();
            var color = default(Color);
            var known = name switch
            {
                "b" or "/b" or "br" or "br/" or "br /" or "/color" or "/link" => true,
                "color" => Look.Now.Names.TryGetValue(value, out color) || Color.TryHex(value, out color),
                "link" => value.Length > 0,
                _ => false,
            };
            if (!known) continue;

            Take(text[from..at]);
            from = end + 1;
            at = end;
            switch (name)
            {
                case "b": openBold++; break;
                case "/b": openBold = Math.Max(0, openBold - 1); break;
                case "color": openColors.Push(color); break;
                case "/color": openColors.TryPop(out _); break;
                case "link": openLinks.Push(value); break;
                case "/link": openLinks.TryPop(out _); break;
                default: Take("\n"); break;
            }
        }
        Take(text[from..]);
        return pieces;

        void Take(string part)
        {
            if (part.Length == 0) return;
            pieces.Add(new(part, openBold > 0,
                openColors.TryPeek(out var color) ? color : null, openLinks.TryPeek(out var link) ? link : null));
        }
    }
}
