using System.Numerics;
using Engine;
using Engine.Objects;
using Engine.ThreeD;
using ModelToolkit.Exporters;
using ModelToolkit.Utilities;

namespace ModelToolkit.Tests.Exporters;

public sealed class ExporterTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(10, 200, 30)]
    [InlineData(180, 0, 0)]
    [InlineData(90, 45, 0)]
    public void Transforms_converted_into_the_files_space_can_be_converted_back(float x, float y, float z)
    {
        var there = new SceneObject("there").Add<PlovoToQbxf>();
        there.Place.Position = new(1, 2, 3);
        there.Place.Angles = new(x, y, z);
        there.On = false;
        there.On = true;
        var m = Utils.StringToFloatArray(there.GetBoneTransformationString(0));
        var matrix = new Matrix4x4(m[0], m[1], m[2], 0, m[3], m[4], m[5], 0, m[6], m[7], m[8], 0, m[9], m[10], m[11], 0);
        Assert.Equal(new(1, 2, 3), QbxfToPlovo.GetPosition(matrix));
        Assert.True(MathF.Abs(Quaternion.Dot(there.Place.Rotation, QbxfToPlovo.GetRotation(matrix))) > 0.99999f);
    }

    [Fact]
    public void Light_from_one_side_gives_a_direction_towards_it()
    {
        var generator = new SceneObject("light").Add<SphericalHarmonicsGenerator>();
        var sun = new SceneObject("sun").Add<Light>();
        sun.Place.LookAt(-Vector3.UnitY);
        (generator.useLights, generator.lights) = (true, [sun]);
        generator.ComputeSphericalHarmonics();
        Assert.Equal(0.88623f, generator.sphericalHarmonics[0], 4);
        Assert.Equal(-1.02333f, generator.sphericalHarmonics[1], 4);
        Assert.StartsWith("0.88623, -1.02333, ", generator.aggregateSphericalHarmonics);

        // Light of the same brightness from all sides has no direction.
        var white = new Engine.Pictures.Texture(4, 2);
        white.SetPixels([.. Enumerable.Repeat(new Engine.Pictures.Pixel(255, 255, 255), 8)]);
        (generator.useLights, generator.useEnvironmentMap, generator.environmentMap) = (false, true, white);
        generator.ComputeSphericalHarmonics();
        Assert.Equal(0.8862276f * 12.566371f, generator.sphericalHarmonics[0], 3);
        Assert.All(generator.sphericalHarmonics[1..6], one => Assert.InRange(one, -0.3f, 0.3f));
        Assert.Equal(6, SphericalHarmonicsGenerator.CreateSamplingPointsList(2).Count);
    }
}
