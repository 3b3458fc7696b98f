using System.Globalization;
using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
using Foundation.Logging;
using ModelToolkit.Settings;

namespace ModelToolkit.Exporters;

/// <summary>Condenses the light from all around into nine numbers.</summary>
public sealed class SphericalHarmonicsGenerator : Component
{
    private const string LogName = "ModelSDK.Rendering";
    private const int Count = 9;
    private const float WholeSphere = 12.566371f;

    private static readonly float[] weights = [0.8862276f, -1.0233276f, 1.0233276f, -1.0233276f, 0.85808504f, -0.85808504f, 0.24770823f,
        -0.85808504f, 0.42904252f];

    /// <summary>Twice as wide as high: all directions around, from below to above.</summary>
    [Designed] public Texture? environmentMap;
    [Designed] public int referenceHeight = 32;
    [Designed] public List<Light> lights = [];
    [Designed] public bool useLights, useEnvironmentMap;

    public float[] sphericalHarmonics { get; private set; } = [];
    public string aggregateSphericalHarmonics { get; private set; } = "";

    public void ComputeSphericalHarmonics()
    {
        float[]? sum = null;
        if (useEnvironmentMap && environmentMap is not null)
        {
            sum = new float[Count];
            var (pixels, width, height) = ExtractImageData();
            var points = CreateSamplingPointsList(height);
            foreach (var (u, v) in points)
            {
                var way = NormalizedPolarToCartesian(u, v);
                Madd(sum, GetBase(way.X, way.Y, way.Z), GetXyyColorIntensity(pixels[GetTexelIndex(width, height, u, v)]));
            }
            Mul(sum, GetCoefficients(WholeSphere / points.Count));
        }
        if (useLights && lights.Count > 0)
        {
            var lit = new float[Count];
            foreach (var light in lights)
            {
                var (direction, intensity) = GetLightData(light);
                direction = Near.Unit(direction);
                Madd(lit, GetBase(direction.X, direction.Y, direction.Z), intensity);
            }
            Mul(lit, GetCoefficients(1));
            if (sum is null) sum = lit;
            else Madd(sum, lit, 1);
        }
        if (sum is null) return;
        sphericalHarmonics = sum;
        aggregateSphericalHarmonics = string.Concat(
            sum.Select(number => string.Create(CultureInfo.InvariantCulture, $"{number:0.00000}, ")));
        Material.Global.Set<float>(Constants.SHADER_SPHERICAL_HARMONICS, sum);
    }

    /// <summary>The map's pixels at the height of reference. Blue says how bright each is, so that no brightness is too much.</summary>
    public (Color[] Pixels, int Width, int Height) ExtractImageData()
    {
        var (width, height) = (2 * referenceHeight, referenceHeight);
        var pixels = new Color[width * height];
        for (var y = 0; y < height; y++)
            for (var x = 0; x < width; x++)
            {
                var seen = environmentMap!.Sample((x + 0.5f) / width, (y + 0.5f) / height);
                pixels[y * width + x] = new(0, 0, 1 - MathF.Exp(-(0.2126f * seen.R + 0.7152f * seen.G + 0.0722f * seen.B)));
            }
        return (pixels, width, height);
    }

    public static float[] GetBase(float x, float y, float z) => [1, y, z, x, x * y, y * z, 3 * z * z - 1, x * z, x * x - y * y];

    public static float[] GetCoefficients(float k) => [.. weights.Select(weight => weight * k)];

    public static void Madd(float[]? dest, float[]? src, float k)
    {
        if (!AreWhole(dest, src, nameof(Madd))) return;
        for (var i = 0; i < Count; i++) dest![i] += src![i] * k;
    }

    public static void Mul(float[]? dest, float[]? src)
    {
        if (!AreWhole(dest, src, nameof(Mul))) return;
        for (var i = 0; i < Count; i++) dest![i] *= src![i];
    }

    public static (Vector3 Direction, float Intensity) GetLightData(Light light) => (-light.Place.Forward, light.Intensity);

    /// <summary>Points that lie evenly on a sphere, in rings from one pole to the other.</summary>
    public static List<(float U, float V)> CreateSamplingPointsList(int steps)
    {
        var points = new List<(float, float)> { (0, 0) };
        for (var ring = 1; ring < steps; ring++)
        {
            var count = (int)MathF.Ceiling(2 * steps * MathF.Sin(ring * MathF.PI / steps));
            for (var i = 0; i < count; i++) points.Add(((float)ring / steps, (float)i / count));
        }
        points.Add((1, 0));
        return points;
    }

    public static int GetTexelIndex(int texW, int texH, float u, float v) =>
        (int)MathF.Round(v * (texW - 1)) + texW * (int)MathF.Round(u * (texH - 1));

    public static Vector3 NormalizedPolarToCartesian(float u, float v)
    {
        var (up, round) = (MathF.SinCos((1 - u) * MathF.PI), MathF.SinCos(2 * MathF.PI * v));
        return new(up.Sin * round.Cos, up.Cos, up.Sin * round.Sin);
    }

    public static float GetXyyColorIntensity(Color color) => -MathF.Log(1 - color.B);

    private static bool AreWhole(float[]? dest, float[]? src, string operation)
    {
        ZEKOLogger.LogAssert(dest?.Length == Count, LogName, $"{operation} no dest and length 9");
        ZEKOLogger.LogAssert(src?.Length == Count, LogName, $"{operation} no src and length 9");
        return dest?.Length == Count && src?.Length == Count;
    }
}
