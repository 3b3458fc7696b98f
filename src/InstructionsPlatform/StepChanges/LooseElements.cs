using System.Globalization;
using Engine.Devices;
using InstructionsPlatform.Moments.Bags;
using InstructionsPlatform.Snapshots;
using ModelToolkit.Drafts;
using ModelToolkit.Model;
using ModelToolkit.Queries;

namespace InstructionsPlatform.StepChanges;

/// <summary>Pictures of the parts that lie beside a bag in the box. Disposing releases them.</summary>
internal sealed class LooseElements(IImageService imageService, bool useFirstPart, bool forYoungBuilders) : IDisposable
{
    private readonly List<LooseElementViewInfo> all = [];

    public IReadOnlyList<LooseElementViewInfo> Photograph(IEnumerable<BrickInfo> bricks, int bagNumber)
    {
        // The pictures are square like the tiles, so that long parts fit in; their size is half the height of the screen.
        var side = (int)(Device.Pixels.Y / 2);
        foreach (var (info, count) in SceneBrick.CountUniqueBricks(bricks).Values)
        {
            var name = info.Brick.Design.Id.ToString(CultureInfo.InvariantCulture);
            if (info.Brick.IsStickerBrick()
                || SceneBrickFactory.CreateBrick(info.Draft, info.Brick, null, name, null, useFirstPart, useDefaultGeometry: false,
                    buildCollisionVolumes: false) is not { } brick) continue;
            brick.ToggleDefaultGeometries(true);
            var picture = imageService.GetBrickSnapshot(brick, null, (side, side));
            picture.Name = $"LooseElement_BagIndex_{bagNumber}_Brick_{name}";
            // Young builders may not be able to read numbers, so they get one tile per part.
            all.Add(forYoungBuilders ? new(picture, "", count) : new(picture, string.Create(CultureInfo.InvariantCulture, $"{count}x"), 1));
            brick.Object.DestroyNow(); // removed before the next frame is drawn
        }
        return all;
    }

    public void Dispose()
    {
        foreach (var one in all) one.Texture?.Dispose();
        all.Clear();
    }
}
