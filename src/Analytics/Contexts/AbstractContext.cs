using Analytics.Payloads;

namespace Analytics.Contexts;

public interface IContext
{
    SelfDescribingJson GetJson();
}

/// <summary>Circumstances that travel with an event. It must be built before it is attached.</summary>
/// <typeparam name="T">The context's own class, so that its setters chain.</typeparam>
public abstract class AbstractContext<T> : IContext where T : AbstractContext<T>
{
    private readonly OrderedDictionary<string, object?> data = [];
    private SelfDescribingJson? context;

    protected AbstractContext() => Validator = new(typeof(T).Name, data);

    protected ContextPayloadValidator Validator { get; }
    protected abstract string Schema { get; }

    public SelfDescribingJson GetJson() => context ?? throw new InvalidOperationException($"{typeof(T).Name} has not been built.");

    public OrderedDictionary<string, object?> GetData() => data;

    public T Build()
    {
        Check();
        context = new(Schema, data);
        return (T)this;
    }

    protected virtual void Check() { }

    /// <summary>Stores one entry; missing values and empty texts only when forced.</summary>
    protected T DoAdd(string? key, object? value, bool force = false)
    {
        if (!string.IsNullOrEmpty(key) && (force || value is not (null or "")))
            data[key] = value is AbstractStringEnum text ? text.Value : value;
        return (T)this;
    }

    protected void Require(string title, params ReadOnlySpan<string> keys)
    {
        foreach (var key in keys) Utils.CheckArgument(data.ContainsKey(key), $"{title} requires '{key}'.");
    }
}
