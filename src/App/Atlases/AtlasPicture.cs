using Engine;
using Engine.Controls;
using Engine.Objects;

namespace App.Atlases;

/// <summary>Shows a sprite of the user interface's atlas in the picture on the same object.</summary>
public sealed class AtlasPicture : Component
{
    [field: Designed] public string SpriteName { get; set; } = "";

    public void InjectDependencies(AtlasManagementSystem atlasManagementSystem) =>
        atlasManagementSystem.GetSpriteFromUIAtlas(SpriteName, sprite =>
        {
            if (this.Exists()) Get<Picture>()!.Sprite = sprite;
        });
}
