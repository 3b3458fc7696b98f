using Engine.Maths;

namespace App.Utility;

/// <summary>A range that designers set and the app draws from.</summary>
public readonly record struct MinMaxFloat(float Min, float Max)
{
    /// <summary>Another one at each reading; both ends can come.</summary>
    public float Random => Chance.Between(Min, Max);
    public float Average => Min + (Max - Min) * 0.5f;
}
