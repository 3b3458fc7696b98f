using System.Globalization;
using Engine;
using Engine.Controls;
using Engine.Objects;

namespace App.Atlases;

/// <summary>Shows the box of one specific set in the picture on the same object.</summary>
public sealed class BoxImageLoader : Component
{
    private AtlasManagementSystem atlases = null!;

    [field: Designed] public int SetNumber { get; set; }
    [field: Designed] public bool IsStarterCourse { get; set; } = true;
    [field: Designed] public int Wave { get; set; } = 1;

    public void InjectDependencies(AtlasManagementSystem atlases) => this.atlases = atlases;

    protected override void Started() =>
        atlases.GetBoxSprite(SetNumber.ToString(CultureInfo.InvariantCulture), IsStarterCourse, Wave, sprite =>
        {
            if (this.Exists()) Object.Get<Picture>()!.Sprite = sprite;
        });
}
