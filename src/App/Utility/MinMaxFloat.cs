using Engine.Maths;

namespace App.Utility;

/// <summary>A range for random values.</summary>
public readonly record struct MinMaxFloat(float Min, float Max)
{
    /// <summary>A new random value at each read access; both limits are included.</summary>
    public float Random => Chance.Between(Min, Max);
    public float Average => Min + (Max - Min) * 0.5f;
}
