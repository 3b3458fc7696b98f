namespace Sets;

internal sealed class Beehive() : BuildingSet("Beehive", 6, 6)
{
    protected override void Build()
    {
        Bag = 1;
        Step("Lay the meadow");
        Put("Plate 6 × 6", LightGreen, 0, 0, 0);

        Step("Leave a way in");
        Put("Brick 4 × 1", Yellow, 1, 1, 1);
        Put("Brick 2 × 1", Yellow, 1, 1, 2, Right);
        Put("Brick 1 × 1", Yellow, 4, 1, 2);
        Put("Brick 1 × 1", Black, 4, 1, 3);
        Put("Brick 4 × 1", Yellow, 1, 1, 4);

        Step("Plant a flower for the bees");
        Put("Round plate 1 × 1", Green, 5, 1, 5);
        Put("Round plate 1 × 1", Red, 5, 2, 5);

        Step("Make it wider");
        Put("Plate 6 × 6", Orange, 0, 4, 0);

        Step("Fill it with honey");
        for (var z = 0; z < 6; z += 2)
        {
            Put("Brick 4 × 2", Yellow, z == 2 ? 2 : 0, 5, z);
            Put("Brick 2 × 2", Yellow, z == 2 ? 0 : 4, 5, z);
        }

        Step("Close this comb");
        Put("Plate 6 × 6", Orange, 0, 8, 0);

        Step("Make it narrower");
        Put("Brick 4 × 2", Yellow, 1, 9, 1);
        Put("Brick 4 × 2", Yellow, 1, 9, 3);
        Put("Plate 4 × 4", Orange, 1, 12, 1);

        Step("Close the top");
        Put("Brick 2 × 2", Yellow, 2, 13, 2);
        Put("Round plate 2 × 2", Orange, 2, 16, 2);
        Put("Round tile 1 × 1", Yellow, 2.5f, 17, 2.5f);

        Step("Let a bee come home");
        Put("Round plate 1 × 1", Yellow, 5, 9, 2);
        Put("Round plate 1 × 1", Black, 5, 10, 2);
        Put("Round plate 1 × 1", Yellow, 5, 11, 2);
        Put("Tile 1 × 1", White, 5, 12, 2);
        EndOnHigh();
    }
}
