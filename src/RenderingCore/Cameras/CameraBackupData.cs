using System.Numerics;
using Engine.Objects;
using Engine.ThreeD;

namespace RenderingCore.Cameras;

/// <summary>
/// Saves a camera's place and settings while it is used for something else, and restores them on disposal. Settings that followed the
/// screen automatically do so again.
/// </summary>
public sealed class CameraBackupData : IDisposable
{
    private readonly SceneObject holder = new("Kept camera") { Active = false };
    private readonly Camera kept;

    public CameraBackupData() => kept = holder.Add<Camera>();

    public Vector3 position { get; private set; }
    public Quaternion rotation { get; private set; }

    public void Store(Camera camera)
    {
        (position, rotation) = (camera.Place.Position, camera.Place.Rotation);
        kept.CopyFrom(camera);
    }

    public void Apply(Camera camera)
    {
        (camera.Place.Position, camera.Place.Rotation) = (position, rotation);
        camera.CopyFrom(kept);
    }

    public void Dispose() => holder.DestroyNow();
}
