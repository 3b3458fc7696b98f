using Engine;
using Engine.Maths;
using Engine.Objects;
using Engine.Storage;
using Engine.ThreeD;
using ModelToolkit.Assets;
using ModelToolkit.Materials;
using ModelToolkit.Providers;
using Kind = InstructionsLibrary.Bricks.SurfaceDescription.Shader;

namespace ModelToolkit.Tests.Materials;

public sealed class MaterialTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

    [Fact]
    public void Surfaces_of_one_colour_share_a_material_until_the_last_one_is_destroyed()
    {
        var factory = MaterialFactory.Instance;
        var red = factory.ConstructPlasticMaterial("2", Kind.ShinyPlastic, "knobs", null);
        Assert.Same(red, factory.ConstructPlasticMaterial("2", Kind.ShinyPlastic, "shell", null));
        Assert.Equal(("2_ShinyPlastic", 2, Color.Hex("EA3021")),
            (red.Name, MaterialReferenceCounter.GetRefCount(red.Name), red.GetMainColor()));
        AssetCache.PruneMaterialsCache();
        Assert.Same(red, AssetCache.GetResource<Material>(red.Name));
        Assert.True(MaterialReferenceCounter.Decrement(red.Name) && MaterialReferenceCounter.Decrement(red.Name)
            && !MaterialReferenceCounter.Decrement(red.Name));
        AssetCache.PruneMaterialsCache();
        Assert.Null(AssetCache.GetResource<Material>(red.Name));

        var clear = factory.ConstructPlasticMaterial("17", Kind.ShinyPlastic, "", null);
        Assert.Equal((3000, 2000), (clear.Queue, red.Queue));
        for (var i = 0; i < 1500; i++) MaterialFactory.DrawAfterShells(red);
        Assert.Equal(2001, red.Queue);
        Assert.Equal((Color.White, Kind.ShinyPlastic), (factory.GetMaterialColor(-1), factory.MaterialLibrary.GetShaderMode(100000)));
    }

    [Fact]
    public void Without_their_tables_bricks_are_white()
    {
        var (packaged, damaged) = (Folders.Packaged, Directory.CreateTempSubdirectory("companion-colours-").FullName);
        foreach (var name in (string[])["bricks", "SpecialMaterials", "SpecialBricks"])
            File.WriteAllText(Path.Combine(damaged, name + ".json"), name == "bricks" ? "" : "{\"bri");
        try
        {
            Folders.Packaged = damaged;
            Assert.Equal(Color.White, MaterialFactory.Instance.GetMaterialColor(2));
            Assert.Equal(3, LoggedErrors.Take().Length);
        }
        finally
        {
            Folders.Packaged = packaged;
            Directory.Delete(damaged, recursive: true);
        }
    }

    [Fact]
    public void Special_bricks_get_special_materials()
    {
        var cloth = new Material(new Shader("Test/Textile", PlainShaders.Lit.Passes[0]), "cloth");
        var library = MaterialFactory.Instance.MaterialLibrary;
        library.specialMaterials = [new()
        {
            materialId = "cloth",
            materials = [new() { targetPipeline = MaterialFactory.TargetPipeline.ZRP, material = cloth }],
        }];
        library.ProcessLibraryJson("""
            {"bricks":[{"brickId":10,"parts":[{"partId":11,"surfaces":[
              {"surfacePath":"shell","materialType":"cloth"},
              {"surfacePath":"Sail/Left","materialType":"cloth","flags":["per-sku"],"skus":[5]},
              {"surfacePath":"*","materialType":"unknown"}]}]}]}
            """);
        var part = new SceneObject("11-d");
        var red = MaterialFactory.Instance.ConstructPlasticMaterial("2", Kind.ShinyPlastic, "", null);
        foreach (var path in (string[])["Shell", "Sail", "Other"])
            new SceneObject(path, part).Add<MeshView>(view => view.Material = red);
        new SceneObject("Left", part.Child("Sail")).Add<MeshView>(view => view.Material = red);
        MaterialFactory.brickId = 10;
        MaterialFactory.ChangeMaterials(part);

        var special = part.Child("Shell")!.Get<MeshView>()!.Material!;
        Assert.Equal(("2_Replacement_cloth_10_11_shell", red.GetMainColor(), 1),
            (special.Name, special.GetMainColor(), MaterialReferenceCounter.GetRefCount(special.Name)));
        Assert.All((string[])["Sail", "Sail/Left", "Other"], path => Assert.Same(red, part.Child(path)!.Get<MeshView>()!.Material));
        Assert.Throws<ArgumentException>(() => library.ProcessLibraryJson("""{"bricks":[{"brickId":10},{"brickId":10}]}"""));
        Assert.NotNull(library.GetBrickData(10));
    }
}
