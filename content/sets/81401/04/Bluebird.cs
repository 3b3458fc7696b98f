namespace Sets;

internal sealed class Bluebird() : BuildingSet("Bluebird", 6, 6)
{
    protected override void Build()
    {
        Bag = 1;
        Step("Strew the sand");
        Put("Plate 6 × 6", Sand, 0, 0, 0);

        Step("Let the bird land");
        Piece foot = null!;
        var bird = Assemble("Bird", () =>
        {
            Step("Begin the belly");
            Put("Plate 4 × 2", White, 2, 2, 1, Right);
            Step("Put the feet below it");
            Turn(180, 0, 0);
            foot = Put("Round plate 1 × 1", Orange, 2, 1, 2);
            Put("Round plate 1 × 1", Orange, 3, 1, 2);

            Step("Fill the belly");
            TurnBack();
            Put("Brick 2 × 2", Azure, 2, 3, 1);
            Put("Brick 2 × 2", White, 2, 3, 3);

            Step("Spread the wings");
            Put("Plate 4 × 2", DarkBlue, 1, 6, 1);
            Put("Slope 2 × 1", Blue, 4, 7, 1, Right);
            Put("Brick 2 × 2", Azure, 2, 7, 1);
            Put("Slope 2 × 1", Blue, 1, 7, 1, Left);

            Step("Add the beak and the tail");
            Put("Plate 2 × 1", Azure, 2, 6, 3);
            Put("Plate 2 × 2", Yellow, 2, 6, 4);
            Put("Plate 2 × 2", DarkBlue, 2, 10, 0);

            Step("Put on the head");
            Put("Side-knob brick 2 × 1", Azure, 3, 7, 3, Right);
            Put("Side-knob brick 2 × 1", Azure, 2, 7, 3, Left);
            Put("Plate 2 × 2", Azure, 2, 10, 3);
            Put("Round tile 2 × 2", Blue, 2, 11, 3);

            Step("Open its eyes");
            Piece eye = null!;
            var right = Assemble("Eye", () =>
            {
                Step("Look to this side");
                eye = Put("Round plate 1 × 1", White, -0.5f, 0, -0.5f);
                Put("Round tile 1 × 1", Black, -0.5f, 1, -0.5f);
            }, OnSide(4, 8.5f, 4, Right));
            Pull(right.AllPieces, new(1.5f, 0, 0), eye);

            Step("Open the other one");
            TurnAround();
            var left = Assemble("Other eye", () =>
            {
                Step("Look to the other side");
                eye = Put("Round plate 1 × 1", White, -0.5f, 0, -0.5f);
                Put("Round tile 1 × 1", Black, -0.5f, 1, -0.5f);
            }, OnSide(2, 8.5f, 4, Left));
            Pull(left.AllPieces, new(-1.5f, 0, 0), eye);
        });
        Lift(bird, 3, foot);

        Step("Strew some seeds");
        Put("Round tile 1 × 1", Yellow, 5, 1, 4);
        Put("Round tile 1 × 1", Yellow, 4, 1, 5);
        Put("Round plate 1 × 1", Green, 0, 1, 5);
        Put("Round plate 1 × 1", Pink, 0, 2, 5);
        Put("Round plate 1 × 1", Green, 5, 1, 0);
        EndOnHigh();
    }
}
