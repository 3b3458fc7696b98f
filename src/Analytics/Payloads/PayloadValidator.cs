using System.Globalization;
using System.Text.RegularExpressions;
using Analytics.Logging;

namespace Analytics.Payloads;

/// <summary>Checks the texts of events and contexts. It only logs: no event is lost for a wrong text.</summary>
/// <param name="title">The class whose texts it checks.</param>
public sealed class PayloadValidator(string title)
{
    public bool ValidateString(string? value, string? logName, bool isRequired, string? regexExpression = null,
        IntRange? lengthRange = null)
    {
        if (value is null)
        {
            if (isRequired) LogError(logName, " is required!");
            return !isRequired;
        }
        var passes = true;
        if (lengthRange is { } range && !range.InRange(value.Length))
        {
            LogError(logName, string.Format(CultureInfo.InvariantCulture, "Length of '{0}' is not in the range {1}", value.Length, range));
            passes = false;
        }
        if (regexExpression is not null && !Regex.IsMatch(value, regexExpression))
        {
            LogError(logName, "Did not pass the Regex expression match!");
            passes = false;
        }
        return passes;
    }

    private void LogError(string? logName, string failure) =>
        Log.Error($"{title} - '{(string.IsNullOrEmpty(logName) ? "unknown" : logName)}': {failure}");
}

/// <summary>Checks the texts that stand in a context's data.</summary>
public sealed class ContextPayloadValidator(string title, IReadOnlyDictionary<string, object?> data)
{
    private readonly PayloadValidator payloadValidator = new(title);

    public bool ValidateString(string keyName, bool isRequired, string? regexExpression = null, IntRange? lengthRange = null) =>
        payloadValidator.ValidateString((string?)data.GetValueOrDefault(keyName), keyName, isRequired, regexExpression, lengthRange);
}

public readonly record struct IntRange(int Min, bool MinExclusive, int Max, bool MaxExclusive)
{
    /// <summary>Both ends belong to the range.</summary>
    public IntRange(int min, int max) : this(min, false, max, false) { }

    public bool InRange(int value) => (MinExclusive ? value > Min : value >= Min) && (MaxExclusive ? value < Max : value <= Max);

    public override string ToString() =>
        $"{(MinExclusive ? '(' : '[')}{(Min == int.MinValue ? "-∞" : Min)}, " +
        $"{(Max == int.MaxValue ? "∞" : Max)}{(MaxExclusive ? ')' : ']')}";
}
