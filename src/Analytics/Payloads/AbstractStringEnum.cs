namespace Analytics.Payloads;

/// <summary>A fixed set of texts; payloads store the text itself.</summary>
public abstract record AbstractStringEnum(string Value)
{
    public sealed override string ToString() => Value;

    public static implicit operator string?(AbstractStringEnum? value) => value?.Value;
}
