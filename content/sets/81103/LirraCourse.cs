namespace Sets;

/// <summary>Lirra likes it high: a nest on a rock.</summary>
internal sealed class LirraCourse() : FirstCourse(Lilac, Purple, Yellow)
{
    protected override void BuildPlace()
    {
        Step("Raise a rock");
        Put("Brick 4 × 2", Night, 0, 1, 1);
        Put("Brick 4 × 2", Night, 0, 1, 3);
        Put("Slope 2 × 1", Purple, 0, 1, 5);
        Put("Slope 2 × 1", Purple, 2, 1, 5);

        Step("Raise it higher");
        Put("Brick 2 × 2", Purple, 1, 4, 2);
        Put("Slope 2 × 1", Lilac, 1, 4, 4);
        Put("Slope 2 × 1", Lilac, 3, 4, 2, Right);

        Step("Raise its top");
        Put("Brick 2 × 2", Purple, 1, 7, 2);

        Step("Weave a nest");
        Piece twig = null!;
        var nest = Assemble("Nest", () =>
        {
            Step("Begin with twigs");
            twig = Put("Plate 4 × 4", Brown, 0, 10, 1);
            Step("Lay them around");
            Put("Tile 4 × 1", Brown, 0, 11, 1);
            Put("Tile 2 × 1", Sand, 0, 11, 2, Right);
            Put("Tile 4 × 1", Brown, 0, 11, 4);
            Put("Tile 2 × 1", Sand, 3, 11, 2, Right);
            Step("Lay the eggs");
            Put("Round brick 1 × 1", Opal, 1, 11, 2);
            Put("Round brick 1 × 1", Yellow, 2, 11, 3);
        });
        Lift(nest, 2.5f, twig);

        Step("Light the way");
        Put("Round brick 1 × 1", Night, 1, 1, 7);
        Put("Round plate 1 × 1", ClearYellow, 1, 4, 7);
        Put("Round brick 1 × 1", Night, 3, 1, 7);
        Put("Round plate 1 × 1", ClearYellow, 3, 4, 7);
    }
}
