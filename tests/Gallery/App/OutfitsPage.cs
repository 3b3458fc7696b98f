using App.Figures.Pictures;
using App.Toys;
using App.Utility;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace Gallery.App;

public sealed class OutfitsPage : GalleryPage
{
    public override string Title => "The figures in all that they can wear";

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var list = root.Put<Column>("Figures", column => column.Align = Align.Middle).Object;
        list.Rect.Fill();
        var each = root.Rect.Height / 6;
        foreach (var figure in (FigureType[])[FigureType.Pelto, FigureType.Varno, FigureType.Lirra])
        {
            foreach (var outfits in Enum.GetValues<OutfitValue>().Except([OutfitValue.UnknownOutfit, OutfitValue.VarnoOutfit]).Chunk(7))
            {
                var row = list.Put<Row>(figure.ToString(), row => row.Align = Align.Left).Object;
                foreach (var outfit in outfits)
                {
                    var picture = row.Put<Picture>(outfit.ToString(), picture => picture.KeepsAspect = true);
                    picture.Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (each, each));
                    picture.Object.Add<FigureImageSelector>().SetFigureSprite(outfit, figure);
                }
            }
        }
    }
}
