namespace Sets;

internal sealed class Mushroom() : BuildingSet("Mushroom", 6, 6)
{
    protected override void Build()
    {
        Bag = 1;
        Step("Lay the moss");
        Put("Plate 6 × 6", LightGreen, 0, 0, 0);

        Step("Grow the stalk");
        Put("Brick 2 × 2", Cream, 2, 1, 2);
        Put("Brick 2 × 2", Cream, 2, 4, 2);

        Step("Grow a little one");
        Put("Round brick 1 × 1", Cream, 5, 1, 5);
        Put("Round plate 1 × 1", Pink, 5, 4, 5);
        Put("Round plate 1 × 1", Green, 0, 1, 5);
        Put("Round plate 1 × 1", Green, 5, 1, 0);
        Step("Put on the hat");
        Piece gills = null!;
        var hat = Assemble("Hat", () =>
        {
            Step("Take the hat");
            Put("Plate 6 × 6", Purple, 0, 8, 0);
            Step("Fold the gills below it");
            Turn(180, 0, 0);
            gills = Put("Plate 4 × 4", Cream, 1, 7, 1);

            Step("Fill the hat");
            TurnBack();
            Put("Brick 4 × 2", Purple, 1, 9, 1);
            Put("Brick 4 × 2", Purple, 1, 9, 3);

            Step("Round off the front");
            Row("Slope 2 × 1", Purple, 1, 9, 5, 2);
            Row("Slope 2 × 1", Purple, 5, 9, 1, 2, Right);
            Put("Round tile 1 × 1", White, 5, 9, 5);

            Step("Round off the back");
            TurnAround();
            Row("Slope 2 × 1", Purple, 1, 9, 0, 2, Back);
            Row("Slope 2 × 1", Purple, 0, 9, 1, 2, Left);
            Put("Round tile 1 × 1", White, 0, 9, 0);
            Put("Round tile 1 × 1", White, 5, 9, 0);
            Put("Round tile 1 × 1", White, 0, 9, 5);

            Step("Dot it");
            TurnBack();
            Put("Round plate 2 × 2", White, 2, 12, 2);
            Put("Round tile 1 × 1", White, 4, 12, 4);
            Put("Round tile 1 × 1", White, 1, 12, 4);
            Put("Round tile 1 × 1", White, 4, 12, 1);
            Put("Round tile 1 × 1", Lilac, 2.5f, 13, 2.5f);
        });
        Lift(hat, 2.5f, gills);
        EndOnHigh();
    }
}
