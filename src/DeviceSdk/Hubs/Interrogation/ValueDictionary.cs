using System.Collections;

namespace DeviceSdk.Hubs.Interrogation;

/// <summary>Facts by name, in the order in which they were learnt: whole numbers, floats and texts. One of another kind reads as
/// missing.</summary>
internal sealed class ValueDictionary : IEnumerable<KeyValuePair<string, object>>
{
    private readonly OrderedDictionary<string, object> values = [];

    public int Count => values.Count;

    public object this[string key]
    {
        set => values[key] = value switch
        {
            byte number => (int)number,
            sbyte number => (int)number,
            ushort number => (int)number,
            short number => (int)number,
            uint number => (int)number,
            double number => (float)number,
            _ => value,
        };
    }

    public void Clear() => values.Clear();

    public bool TryGetValue(string key, out byte value)
    {
        var found = TryGet(key, out int number);
        value = (byte)number;
        return found;
    }

    public bool TryGetValue(string key, out ushort value)
    {
        var found = TryGet(key, out int number);
        value = (ushort)number;
        return found;
    }

    public bool TryGetValue(string key, out uint value)
    {
        var found = TryGet(key, out int number);
        value = (uint)number;
        return found;
    }

    public bool TryGetValue(string key, out float value) => TryGet(key, out value);
    public bool TryGetValue(string key, out string value) => TryGet(key, out value);

    public IEnumerator<KeyValuePair<string, object>> GetEnumerator() => values.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private bool TryGet<T>(string key, out T value)
    {
        var found = values.TryGetValue(key, out var stored) && stored is T;
        value = found ? (T)stored! : default!;
        return found;
    }
}
