namespace Sets;

/// <summary>A balloon at its mooring among the clouds, with the line where races end.</summary>
internal sealed class CloudLift() : BuildingSet("Cloud Lift")
{
    protected override void Build()
    {
        Step("Lay the sky");
        Put("Plate 8 × 8", Ice, 0, 0, 0); // too large for a bag

        Bag = 1;
        Step("Draw the finishing line");
        for (var x = 6; x < 8; x++)
            for (var z = 2; z < 6; z++) Put("Tile 1 × 1", (x + z) % 2 == 0 ? Black : White, x, 1, z);

        Step("Put up the flags");
        Print("81203_flag", Put("Flag 2 × 1 × 2", White, 7, 1, 0, Right, White));
        Print("81203_flag", Put("Flag 2 × 1 × 2", White, 7, 1, 6, Right, White));

        Step("Let the clouds gather");
        Put("Round brick 2 × 2", White, 0, 1, 6);
        Put("Round plate 2 × 2", White, 0, 4, 6);
        Put("Round brick 1 × 1", White, 3, 1, 7);
        Put("Round brick 2 × 2", White, 4, 1, 0);
        Put("Round brick 1 × 1", White, 6, 1, 0);

        Step("Let more clouds gather");
        TurnAround();
        Put("Round brick 2 × 2", White, 0, 1, 0);
        Put("Round brick 2 × 2", White, 2, 1, 0);
        Put("Round plate 2 × 2", White, 0, 4, 0);
        Put("Round brick 1 × 1", White, 0, 1, 2);
        Put("Round brick 1 × 1", White, 0, 1, 5);

        Bag = 2;
        Step("Weave the basket");
        TurnBack();
        Piece floor = null!;
        var basket = Assemble("Basket", () =>
        {
            Step("Begin with the floor");
            floor = Put("Plate 4 × 4", Sand, 2, 1, 2);
            Step("Build the sides");
            Put("Brick 4 × 1", Brown, 2, 2, 2);
            Put("Brick 2 × 1", Brown, 2, 2, 3, Right);
            Put("Brick 4 × 1", Brown, 2, 2, 5);
            Step("Load the burner");
            Put("Brick 1 × 1", Gold, 3, 2, 3);
            Put("Round brick 1 × 1", ClearYellow, 3, 5, 3);
            Step("Tie the ropes");
            for (var y = 5; y < 9; y += 3)
                foreach (var (x, z) in Corners) Put("Round brick 1 × 1", White, x, y, z);
        });
        Lift(basket, 3, floor);

        Step("Moor it");
        Tie(Brown, new(3, 5, 5), new(6, 1, 7));

        Bag = 3;
        Step("Fill the balloon");
        Piece mouth = null!;
        var balloon = Assemble("Balloon", () =>
        {
            Step("Take the cloth");
            Put("Plate 6 × 6", Orange, 1, 12, 1);
            Step("Sew the mouth below it");
            Turn(180, 0, 0);
            mouth = Put("Plate 4 × 4", Red, 2, 11, 2);

            foreach (var (y, title) in new[] { (13, "Sew the stripes"), (16, "Sew on") })
            {
                Step(title);
                TurnBack();
                for (var x = 0; x < 3; x++)
                    for (var z = 0; z < 3; z++) Put("Brick 2 × 2", (x + z) % 2 == 0 ? Orange : Yellow, 1 + 2 * x, y, 1 + 2 * z);
            }

            Step("Hold them together");
            Put("Plate 6 × 6", Red, 1, 19, 1);

            Step("Arch the top");
            Put("Brick 4 × 2", Orange, 2, 20, 2);
            Put("Brick 4 × 2", Orange, 2, 20, 4);
            Row("Slope 2 × 1", Orange, 2, 20, 6, 2);
            Row("Slope 2 × 1", Orange, 6, 20, 2, 2, Right);
            Put("Round tile 1 × 1", Yellow, 6, 20, 6);

            Step("Arch the back");
            TurnAround();
            Row("Slope 2 × 1", Orange, 2, 20, 1, 2, Back);
            Row("Slope 2 × 1", Orange, 1, 20, 2, 2, Left);
            Put("Round tile 1 × 1", Yellow, 1, 20, 1);
            Put("Round tile 1 × 1", Yellow, 1, 20, 6);
            Put("Round tile 1 × 1", Yellow, 6, 20, 1);

            Step("Close the top");
            Put("Brick 2 × 2", Yellow, 3, 23, 3);
            Put("Slope 2 × 1", Yellow, 3, 23, 2, Back);
            Put("Slope 2 × 1", Yellow, 2, 23, 3, Left);

            Step("Put on the crown");
            TurnBack();
            Put("Slope 2 × 1", Yellow, 3, 23, 5);
            Put("Slope 2 × 1", Yellow, 5, 23, 3, Right);
            Put("Round plate 2 × 2", Blue, 3, 26, 3);
            Put("Round plate 1 × 1", Glitter, 3.5f, 27, 3.5f);
        });
        Lift(balloon, 3, mouth);

        Step("Ready to rise");
        TurnBack();
        EndOnHigh();
    }

    private static readonly (int X, int Z)[] Corners = [(2, 2), (5, 2), (2, 5), (5, 5)];
}
