namespace Sets;

/// <summary>Pelto in the jungle: a palm on a rock, and a pond below it.</summary>
internal sealed class PeltoJungle() : FirstCourse(DarkGreen, Orange, Yellow, "Jungle Course")
{
    protected override void BuildPlace()
    {
        Step("Raise a rock");
        Put("Brick 4 × 2", Grey, 0, 1, 1);
        Put("Slope 2 × 1", Grey, 0, 1, 3);
        Put("Slope 2 × 1", Green, 2, 1, 3);

        Step("Plant a palm");
        Piece root = null!;
        var palm = Assemble("Palm", () =>
        {
            Step("Grow the trunk");
            root = Put("Round brick 1 × 1", Brown, 1, 4, 1);
            Put("Round brick 1 × 1", Sand, 1, 7, 1);
            Put("Round brick 1 × 1", Brown, 1, 10, 1);
            Step("Spread the leaves");
            Put("Plate 3 × 1", Green, 0, 13, 1);
            Put("Plate 3 × 1", LightGreen, 1, 14, 0, Right);
            Put("Round plate 1 × 1", Orange, 1, 15, 1);
        });
        Lift(palm, 2.5f, root);

        Step("Let it rain");
        Put("Tile 2 × 2", Azure, 0, 1, 5);
        Put("Tile 2 × 1", Azure, 2, 1, 5);
        Put("Round plate 1 × 1", LightGreen, 2, 1, 6);
        Put("Round plate 1 × 1", Pink, 2, 2, 6);
        Put("Round plate 1 × 1", LightGreen, 0, 1, 7);
        Put("Round plate 1 × 1", Yellow, 0, 2, 7);
    }
}
