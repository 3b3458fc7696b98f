namespace Sets;

internal sealed class Snail() : BuildingSet("Snail", 6, 6)
{
    protected override void Build()
    {
        Bag = 1;
        Step("Lay the lawn");
        Put("Plate 6 × 6", LightGreen, 0, 0, 0);

        Step("Stretch out the snail");
        Put("Plate 4 × 2", Yellow, 2, 1, 1, Right);
        Put("Tile 2 × 1", Yellow, 2, 1, 5);
        Put("Brick 2 × 1", Yellow, 2, 2, 4);

        Step("Begin its house");
        Put("Brick 2 × 2", Red, 2, 2, 1);
        Put("Brick 2 × 1", Red, 2, 2, 3);

        Step("Raise its house");
        Put("Side-knob brick 2 × 1", Red, 3, 5, 2, Right);
        Put("Side-knob brick 2 × 1", Red, 2, 5, 2, Left);
        Put("Brick 2 × 1", Red, 2, 5, 1);

        Step("Round off the roof");
        Put("Slope 2 × 1", Red, 2, 8, 3);
        Put("Brick 2 × 1", Red, 2, 8, 2);
        Put("Slope 2 × 1", Red, 2, 8, 1, Back);

        Step("Wind the spiral");
        Piece disc = null!;
        var spiral = Assemble("Spiral", () =>
        {
            Step("Wind it");
            disc = Put("Round plate 2 × 2", Orange, -1, 0, -1);
            Put("Round tile 1 × 1", Yellow, -0.5f, 1, -0.5f);
        }, OnSide(4, 6.5f, 3, Right));
        Pull(spiral.AllPieces, new(1.5f, 0, 0), disc);

        Step("Wind the other side");
        TurnAround();
        var other = Assemble("Other spiral", () =>
        {
            Step("Wind one more");
            disc = Put("Round plate 2 × 2", Orange, -1, 0, -1);
            Put("Round tile 1 × 1", Yellow, -0.5f, 1, -0.5f);
        }, OnSide(2, 6.5f, 3, Left));
        Pull(other.AllPieces, new(-1.5f, 0, 0), disc);

        Step("Let it look around");
        TurnBack();
        for (var x = 2; x < 4; x++)
        {
            Put("Round brick 1 × 1", Orange, x, 5, 4);
            Put("Round tile 1 × 1", Black, x, 8, 4);
        }

        Step("Plant its breakfast");
        Put("Round plate 1 × 1", Green, 5, 1, 5);
        Put("Round plate 1 × 1", Pink, 5, 2, 5);
        Put("Round plate 1 × 1", Green, 5, 1, 0);
        Put("Round plate 1 × 1", White, 5, 2, 0);
        Put("Round plate 1 × 1", Green, 0, 1, 5);
        Put("Round plate 1 × 1", White, 0, 2, 5);
        EndOnHigh();
    }
}
