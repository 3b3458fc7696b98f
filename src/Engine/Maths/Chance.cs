namespace Engine.Maths;

/// <summary>The program's only random number generator; with a fixed seed a run can be repeated. It may be used from any thread.</summary>
public static class Chance
{
    private const int Steps = 1 << 24; // the number of values that a float can distinguish between 0 and 1

    private static readonly Lock gate = new();
    private static Random random = new();

    static Chance() => StaticState.Cleared += static () => random = new();

    public static void Seed(int seed)
    {
        lock (gate) random = new Random(seed);
    }

    /// <summary>Returns a random number in the range, both ends included.</summary>
    public static float Between(float low, float high) => float.Lerp(low, high, Below(Steps + 1) / (float)Steps);

    /// <summary>Returns a whole number from 0 to <paramref name="end"/> − 1.</summary>
    public static int Below(int end)
    {
        lock (gate) return random.Next(end);
    }

    public static T OneOf<T>(IReadOnlyList<T> choices) => choices[Below(choices.Count)];

    /// <summary>Returns the items in random order, as a new list.</summary>
    public static List<T> Shuffle<T>(IEnumerable<T> items)
    {
        var list = items.ToList();
        for (var i = 0; i < list.Count - 1; i++)
        {
            var j = i + Below(list.Count - i);
            (list[i], list[j]) = (list[j], list[i]);
        }
        return list;
    }
}
