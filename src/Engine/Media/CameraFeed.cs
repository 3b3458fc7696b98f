using System.Numerics;
using Engine.Pictures;
using Engine.Time;
using SDL;
using static SDL.SDL3;

namespace Engine.Media;

/// <summary>Provides the newest picture of a camera in each frame. A picture file can replace the camera.</summary>
public sealed unsafe class CameraFeed : IDisposable
{
    private const string PictureDevice = "Picture";
    private const double SecondsBetweenChecks = 1;

    private string? picture = PictureFile;
    private readonly Vector2 wished;
    private SDL_Camera* camera;
    private SDL_CameraID cameraId;
    private double nextCheck;
    private IDisposable? looking;
    private Pixel[] upright = []; // reused, because allocating megabytes thirty times a second would be slow

    /// <param name="device">One of <see cref="Devices"/>; empty for the first.</param>
    /// <param name="width">The requested width; the camera may deliver another size.</param>
    public CameraFeed(string device = "", int width = 1280, int height = 720)
    {
        Device = device.Length > 0 ? device : Devices.FirstOrDefault() ?? PictureDevice;
        wished = new(width, height);
        Texture = new(width, height) { Name = Device };
    }

    /// <summary>
    /// A picture or drawing that replaces the camera, even while the camera is running. If it is set to null, a feed that shows a file
    /// behaves as if its camera had been unplugged.
    /// </summary>
    public static string? PictureFile { get; set; }

    static CameraFeed() => StaticState.Cleared += static () => PictureFile = null;

    public static IReadOnlyList<string> Devices
    {
        get
        {
            if (PictureFile is not null) return [PictureDevice];
            if (Clock.IsHandDriven || !SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_CAMERA)) return [];
            var names = Cameras().Select(camera => camera.Name).ToArray();
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_CAMERA);
            return names;
        }
    }

    public string Device { get; }
    public Texture Texture { get; }
    public int Width => Texture.Width;
    public int Height => Texture.Height;

    /// <summary>Whether the camera is running. Becomes false when the camera is unplugged.</summary>
    public bool IsPlaying { get; private set; }

    /// <summary>Whether a new picture has arrived in this frame.</summary>
    public bool HasNewPicture { get; private set; }

    /// <summary>The clockwise angle in degrees by which the picture must be turned to stand upright.</summary>
    public int Rotation => 0;
    public bool IsMirrored { get; private set; }

    /// <summary>Only remembered: the machine's cameras focus by themselves.</summary>
    public Vector2? FocusPoint { get; set; }

    /// <summary>The pixels of the picture, row by row from the bottom left.</summary>
    public ReadOnlySpan<Pixel> Pixels => Texture.Pixels();

    /// <summary>Starts the camera, or resumes it after a pause; false if there is no camera or it may not be used.</summary>
    public bool Start()
    {
        if (IsPlaying) return true;
        if (looking is null && !((picture ??= PictureFile) is { } file ? Show(file) : Open())) return false;
        looking ??= Loop.Every(Phase.Input, Look);
        return IsPlaying = true;
    }

    /// <summary>Pauses the camera; the last picture stays.</summary>
    public void Pause() => IsPlaying = HasNewPicture = false;

    public void Stop()
    {
        Pause();
        looking?.Dispose();
        looking = null;
        CloseCamera();
    }

    public void Dispose()
    {
        Stop();
        Texture.Dispose();
    }

    private void CloseCamera()
    {
        if (camera is null) return;
        SDL_CloseCamera(camera);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_CAMERA);
        camera = null;
    }

    private static List<(SDL_CameraID Id, string Name)> Cameras()
    {
        var count = 0;
        var ids = SDL_GetCameras(&count);
        var found = new List<(SDL_CameraID, string)>();
        for (var i = 0; i < count; i++) found.Add((ids[i], SDL_GetCameraName(ids[i]) ?? $"Camera {i + 1}"));
        SDL_free(ids);
        return found;
    }

    private bool Show(string file)
    {
        if (File.Exists(file) && (Path.GetExtension(file) == ".svg" ? Draw(file) : Texture.Load(File.ReadAllBytes(file)))) return true;
        EngineLog.Warning($"{file} is no picture that could stand for the camera.");
        return false;
    }

    private bool Draw(string file)
    {
        if (Sprite.FromSvg(File.ReadAllText(file)) is not { } drawing) return false;
        using var drawn = drawing.ToTexture((int)wished.X, (int)wished.Y);
        Texture.SetPixels(drawn.Width, drawn.Height, drawn.Pixels());
        return true;
    }

    private bool Open()
    {
        if (Clock.IsHandDriven || !SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_CAMERA)) return false;
        var spec = new SDL_CameraSpec
        {
            format = SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888,
            width = (int)wished.X,
            height = (int)wished.Y,
            framerate_numerator = 30,
            framerate_denominator = 1,
        };
        foreach (var (id, name) in Cameras())
        {
            if (name != Device) continue;
            IsMirrored = SDL_GetCameraPosition(id) == SDL_CameraPosition.SDL_CAMERA_POSITION_FRONT_FACING;
            camera = SDL_OpenCamera(id, &spec);
            cameraId = id;
            break;
        }
        if (camera is not null) return true;
        EngineLog.Warning($"The camera {Device} cannot be used: {SDL_GetError()}");
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_CAMERA);
        return false;
    }

    private void Look()
    {
        if (IsPlaying && IsPulledOut())
        {
            Stop();
            picture = null;
            return;
        }
        if (PictureFile is { } other && other != picture) Take(other);
        HasNewPicture = IsPlaying && (camera is null || Take());
    }

    /// <summary>Whether the camera has been unplugged. The system then goes on delivering black pictures.</summary>
    private bool IsPulledOut()
    {
        if (camera is null) return PictureFile is null;
        if (Clock.RealNow < nextCheck) return false;
        nextCheck = Clock.RealNow + SecondsBetweenChecks;
        return !Cameras().Exists(one => one.Id == cameraId);
    }

    private void Take(string other)
    {
        CloseCamera();
        Show(picture = other);
    }

    private bool Take()
    {
        ulong moment;
        var frame = SDL_AcquireCameraFrame(camera, &moment);
        if (frame is null) return false;
        var turned = SDL_ConvertSurface(frame, SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888);
        SDL_ReleaseCameraFrame(camera, frame);
        if (turned is null) return false;
        var (width, height, pitch) = (turned->w, turned->h, turned->pitch);
        if (upright.Length != width * height) upright = new Pixel[width * height];
        for (var row = 0; row < height; row++)
            new ReadOnlySpan<Pixel>((byte*)turned->pixels + row * pitch, width).CopyTo(upright.AsSpan((height - 1 - row) * width));
        SDL_DestroySurface(turned);
        Texture.SetPixels(width, height, upright);
        return true;
    }
}
