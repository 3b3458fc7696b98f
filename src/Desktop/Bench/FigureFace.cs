using App.Figures.Pictures;
using App.Toys;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Objects;
using FigureSimulator.Figures;

namespace Desktop.Bench;

/// <summary>A small picture of a figure, dressed as it is at the moment.</summary>
internal sealed class FigureFace : Component
{
    public const float Size = 44;

    private Figure figure = null!;
    private FigureImageSelector picture = null!;
    private OutfitValue? shown;

    public static void Put(SceneObject parent, Figure figure, float x, float y) => Lifecycle.Build(() =>
    {
        var ground = parent.Put<Shape>("Face", shape => shape.Corners = 12).At(x, y, Size, Size);
        var face = ground.Object.Add<FigureFace>();
        face.figure = figure;
        face.picture = ground.Object.Put<Picture>("Figure", picture => picture.KeepsAspect = true).At(2, 2, Size - 4, Size - 4)
            .Object.Add<FigureImageSelector>();
        face.picture.Ground = ground;
        return face;
    });

    protected override void Enabled()
    {
        figure.Changed += Dress;
        Dress();
    }

    protected override void Disabled() => figure.Changed -= Dress;

    private void Dress()
    {
        if (shown == figure.Costume) return;
        shown = figure.Costume;
        picture.SetFigureSprite(figure.Costume, Enum.Parse<FigureType>(figure.Kind.Name));
    }
}
