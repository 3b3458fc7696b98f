/*
 * Looks up named arguments in a copy of the argument list and converts the element after a name to
 * the requested type. ContainsArgument checks the name's form and presence, GetArgumentValue
 * builds on it, and GetVersionOrDefault turns every failure of that into a default.
 */
using System.Globalization;
using System.Text;

namespace Foundation.Text;

public sealed class CommandLineParserException(string message, Exception? inner = null) : Exception(message, inner);

/// <summary>Parses named arguments: a name that starts with a hyphen, usually followed by a value.</summary>
public sealed class CommandLineParser(params IEnumerable<string> arguments)
{
    private readonly List<string> commandLineArgs = [.. arguments];

    public bool ContainsArgument(string argument)
    {
        // A name without the hyphen is the caller's mistake and throws, rather than counting as
        // absent.
        if (!argument.StartsWith('-'))
            throw new CommandLineParserException("Invalid Argument Format. All Arguments must start with a '-' character");
        return commandLineArgs.Contains(argument);
    }

    /// <summary>Returns the value as a number, boolean, text or enum member, ignoring case.</summary>
    public T GetArgumentValue<T>(string argument)
    {
        if (!ContainsArgument(argument)) throw new CommandLineParserException("Argument not found");
        // The first occurrence of a repeated name wins. If the name is the last element, the index
        // lies past the end and gives null.
        var value = commandLineArgs.ElementAtOrDefault(commandLineArgs.IndexOf(argument) + 1)?.Trim();
        // A following element that starts with a hyphen counts as the next option, so "-5" is not
        // accepted as a value.
        if (value is null or "" or ['-', ..]) throw new CommandLineParserException("Argument value not found. Missing, Empty, or Null");
        // Conversion errors such as FormatException leave here unwrapped, unlike those for enums.
        if (!typeof(T).IsEnum) return (T)Convert.ChangeType(value, typeof(T), CultureInfo.InvariantCulture);
        try { return (T)Enum.Parse(typeof(T), value, ignoreCase: true); }
        catch (Exception error)
        {
            throw new CommandLineParserException($"Failed parsing enum with exception: {error.GetType().Name}", error);
        }
    }

    public Version GetVersionOrDefault(string argument, Version defaultVersion)
    {
        try { return Version.Parse(GetArgumentValue<string>(argument)); }
        catch (Exception) { return defaultVersion; }
    }

    /// <summary>Returns one line per option.</summary>
    public override string ToString()
    {
        var text = new StringBuilder();
        foreach (var argument in commandLineArgs) text.Append(argument.Contains('-') ? "\n" : "").Append(argument).Append(' ');
        return text.ToString();
    }
}
