namespace Sets;

internal sealed class Flower() : BuildingSet("Flower", 4, 4)
{
    protected override void Build()
    {
        Bag = 1;
        Step("Turn the pot");
        Put("Plate 4 × 4", Brown, 0, 0, 0);
        Put("Brick 4 × 2", Orange, 0, 1, 0);
        Put("Brick 4 × 2", Orange, 0, 1, 2);

        Step("Fill it with soil");
        Put("Plate 4 × 4", Orange, 0, 4, 0);
        Put("Round plate 2 × 2", Brown, 1, 5, 1);

        Step("Let it grow");
        Put("Round brick 1 × 1", Green, 1.5f, 6, 1.5f);
        Put("Plate 2 × 1", LightGreen, 1.5f, 9, 1.5f);
        Put("Round brick 1 × 1", Green, 1.5f, 10, 1.5f);
        Put("Plate 2 × 1", LightGreen, 1.5f, 13, 1.5f, Right);
        Put("Round brick 1 × 1", Green, 1.5f, 14, 1.5f);

        Step("Let it bloom");
        Piece calyx = null!;
        var blossom = Assemble("Blossom", () =>
        {
            Step("Begin with the green");
            calyx = Put("Click wheel 2 × 2", Green, 1, 17, 1);
            Step("Open the petals");
            Put("Brick 2 × 1", Pink, 2, 18, 0, Right);
            Put("Brick 2 × 1", Pink, 2, 18, 2);
            Put("Brick 2 × 1", Pink, 1, 18, 2, Right);
            Put("Brick 2 × 1", Pink, 0, 18, 1);
            Step("Fill it with pollen");
            Put("Round plate 2 × 2", Yellow, 1, 21, 1);
            Put("Round tile 1 × 1", Pink, 2, 21, 0);
            Put("Round tile 1 × 1", Pink, 3, 21, 2);
            Put("Round tile 1 × 1", Pink, 1, 21, 3);
            Put("Round tile 1 × 1", Pink, 0, 21, 1);
            Put("Round tile 1 × 1", Orange, 1.5f, 22, 1.5f);
        });
        Lift(blossom, 2.5f, calyx);
        EndOnHigh();
    }
}
