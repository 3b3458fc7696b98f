using System.Numerics;

namespace Sets;

/// <summary>A soft rope with a foot at each end. Its bones are spread evenly; their x axes point along the rope.</summary>
internal static class Rope
{
    public const int Bones = 6;
    public const float Length = 4 * Place.Stud, Radius = 0.09f, FootHeight = Place.Plate;

    /// <summary>The height of the rope above the base of its feet.</summary>
    public const float Height = FootHeight / 2;

    /// <summary>
    /// The places of the bones between two feet. The rope sags as far as its length requires, and the feet stand upright.
    /// </summary>
    public static Place[] Hang(Vector3 from, Vector3 to)
    {
        if (Vector3.Distance(from, to) > Length)
            throw new ArgumentException($"The rope is too short by {Vector3.Distance(from, to) - Length} cm");
        var (low, high) = (0f, Length);
        for (var i = 0; i < 30; i++)
        {
            var sag = (low + high) / 2;
            if (Measure(sag) < Length) low = sag;
            else high = sag;
        }
        var places = new Vector3[Bones];
        var (at, walked, next) = (from, 0f, 0);
        for (var i = 0; i <= 1000 && next < Bones; i++)
        {
            var there = At(i / 1000f, low);
            walked += Vector3.Distance(at, there);
            at = there;
            if (walked >= next * Length / (Bones - 1) - 0.004f) places[next++] = there;
        }
        places[^1] = to;
        var flat = Vector3.Normalize((to - from) with { Y = 0 });
        return [.. places.Select((place, i) =>
            new Place(place, Along(i is 0 or Bones - 1 ? flat : Vector3.Normalize(places[i + 1] - places[i - 1]))))];

        Vector3 At(float share, float sag) => Vector3.Lerp(from, to, share) - new Vector3(0, 4 * sag * share * (1 - share), 0);

        float Measure(float sag) => Enumerable.Range(0, 100).Sum(i => Vector3.Distance(At(i / 100f, sag), At((i + 1) / 100f, sag)));
    }

    private static Quaternion Along(Vector3 way)
    {
        var side = Vector3.Normalize(Vector3.Cross(way, Vector3.UnitY));
        var up = Vector3.Cross(side, way);
        return Quaternion.CreateFromRotationMatrix(new(way.X, way.Y, way.Z, 0, up.X, up.Y, up.Z, 0, side.X, side.Y, side.Z, 0, 0, 0, 0, 1));
    }
}
