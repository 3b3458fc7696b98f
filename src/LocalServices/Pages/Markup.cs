using System.Net;
using System.Runtime.CompilerServices;
using System.Text;

namespace LocalServices.Pages;

/// <summary>
/// A piece of a web page. Values inserted into the text of <see cref="Of"/> are escaped, unless they are markup themselves.
/// </summary>
internal readonly record struct Markup(string Html)
{
    public static Markup Of(Builder text) => new(text.ToString());
    public static Markup Join(IEnumerable<Markup> pieces) => new(string.Concat(pieces.Select(piece => piece.Html)));

    [InterpolatedStringHandler]
    public readonly struct Builder(int literalLength, int formattedCount)
    {
        private readonly StringBuilder html = new(literalLength + formattedCount * 16);

        public void AppendLiteral(string text) => html.Append(text);
        public void AppendFormatted(string? text) => html.Append(WebUtility.HtmlEncode(text));
        public void AppendFormatted(Markup piece) => html.Append(piece.Html);
        public override string ToString() => html.ToString();
    }
}
