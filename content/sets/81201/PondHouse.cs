namespace Sets;

/// <summary>A small house for a first try, with all common kinds of steps.</summary>
internal sealed class PondHouse() : BuildingSet("Pond House")
{
    protected override void Build()
    {
        Step("Lay the ground");
        Put("Plate 8 × 8", LightGreen, 0, 0, 0); // too large for a bag

        Bag = 1;
        Step("Lay the path");
        for (var x = 5; x < 8; x++) Put("Tile 2 × 1", LightGrey, x, 1, 2, Right);
        PutFlower(White, 7, 5);

        Step("Dig the pond");
        for (var x = 1; x < 6; x += 2) Put("Tile 2 × 1", Azure, x, 1, 6, Right);
        Put("Tile 2 × 1", Azure, 4, 1, 5);

        Step("Fill the pond");
        Put("Plate 1 × 1", Azure, 2, 1, 6);
        Put("Tile 1 × 1", Azure, 2, 1, 7);
        Put("Tile 1 × 1", Azure, 4, 1, 6);
        Put("Plate 1 × 1", Azure, 4, 1, 7);
        Put("Round tile 1 × 1", Green, 2, 2, 6);
        Put("Round tile 1 × 1", Green, 4, 2, 7);

        Step("Plant the tree");
        Assemble("Tree", () =>
        {
            Step("Grow the trunk");
            Put("Round brick 1 × 1", Brown, 6, 1, 0);
            Put("Round brick 2 × 2", Green, 5.5f, 4, -0.5f);
            Step("Grow the crown");
            Put("Round brick 2 × 2", Green, 5.5f, 7, -0.5f);
            Put("Round brick 1 × 1", Green, 6, 10, 0);
        });

        Step("Lay the floor");
        for (var x = 2; x < 4; x++)
            for (var z = 2; z < 4; z++)
                Put("Plate 1 × 1", Brown, x, 1, z);

        var walls = Step("Begin the walls");
        Put("Brick 2 × 1", Sand, 1, 1, 1, Right);
        Put("Brick 2 × 1", Sand, 1, 1, 3, Right);
        Put("Brick 2 × 1", Sand, 2, 1, 1);
        Put("Brick 2 × 1", Sand, 2, 1, 4);
        Put("Brick 1 × 1", Sand, 4, 1, 1);
        Put("Brick 1 × 1", Sand, 4, 1, 4);

        Step("Set in the door");
        var door = Put("Door 2 × 1 × 2", Blue, 4, 1, 2, Right, DarkBlue, Yellow);
        ShowOpening(new(5, 2.2f, 2), Right);

        Bag = 2;
        Step("Stack the firewood");
        TurnAround();
        for (var x = 1; x < 5; x++) Put("Round brick 1 × 1", Brown, x, 1, 0);
        for (var x = 1; x < 5; x++) Put("Round brick 1 × 1", Brown, x, 4, 0);
        for (var x = 1; x < 5; x++) Put("Round tile 1 × 1", Sand, x, 7, 0);

        Step("Plant the hedge");
        int[] blossoms = [White, Pink, Yellow];
        for (var z = 1; z < 4; z++)
        {
            Put("Round brick 1 × 1", Green, 0, 1, z);
            Put("Round plate 1 × 1", LightGreen, 0, 4, z);
            Put("Round plate 1 × 1", Green, 0, 5, z);
            Put("Round tile 1 × 1", blossoms[z - 1], 0, 6, z);
        }

        Step("Put up the rain barrel");
        Put("Round brick 1 × 1", Blue, 0, 1, 0);
        Put("Round brick 1 × 1", Blue, 0, 4, 0);
        Put("Round tile 1 × 1", Azure, 0, 7, 0);

        Step("Raise the back walls");
        TurnBack();
        Put("Brick 2 × 1", Cream, 1, 4, 1);
        Put("Brick 2 × 1", Cream, 3, 4, 1);
        Put("Brick 2 × 1", Cream, 1, 4, 2, Right);

        Step("Set in the stove");
        var stove = Assemble("Stove", () =>
        {
            Step("Build the stove");
            Put("Brick 1 × 1", Grey, 2, 2, 2);
            Put("Plate 1 × 1", Black, 2, 5, 2);
            Step("Add the pipe");
            Put("Round brick 1 × 1", Black, 2, 6, 2);
            Put("Round tile 1 × 1", Grey, 2, 9, 2);
        });
        Lift(stove, 3);

        Step("Set up the bed and the table");
        LookFrom("Inside", new(3, 12, 4));
        FrameRange(walls.Pieces);
        Put("Plate 2 × 1", Brown, 2, 2, 3);
        Put("Round plate 1 × 1", White, 3, 2, 2);

        Step("Cover them");
        FrameRange(walls.Pieces);
        Put("Tile 1 × 1", White, 2, 3, 3);
        Put("Tile 1 × 1", Red, 3, 3, 3);
        Put("Round tile 1 × 1", Yellow, 3, 3, 2);

        Step("Set in the window");
        LookWith("Standard");
        Put("Brick 1 × 1", Cream, 1, 4, 4);
        Put("Brick 1 × 1", Cream, 4, 4, 4);
        Put("Window 2 × 1 × 2", DarkBlue, 2, 4, 4, Front, ClearBlue);

        Step("Finish the walls");
        var lintel = Put("Brick 4 × 1", Cream, 4, 7, 1, Right);
        Put("Brick 2 × 1", Cream, 1, 7, 1, Right);
        Put("Brick 2 × 1", Cream, 2, 7, 1);
        Put("Brick 2 × 1", Cream, 1, 7, 3, Right);

        Step("Put the fish above the door");
        Stick("81201_1", lintel, Right);
        LookFrom("Door", new(12, 1.2f, 0));

        Step("Lay the beams");
        LookWith("Standard");
        Put("Plate 4 × 1", White, 1, 10, 1, Right);
        Put("Plate 4 × 1", White, 4, 10, 1, Right);
        Put("Plate 2 × 1", White, 2, 10, 1);
        Put("Plate 2 × 1", White, 2, 10, 4);

        Step("Lower the roof");
        var roof = Assemble("Roof", () =>
        {
            Step("Take the roof");
            Put("Plate 6 × 6", Red, 0, 11, 0);
            Step("Hang the lamp below it");
            Turn(180, 0, 0);
            Put("Round plate 1 × 1", White, 3, 10, 2);
            Put("Round brick 1 × 1", ClearYellow, 3, 7, 2);
        });
        Lift(roof, 3);

        Bag = 3;
        Step("Raise the roof");
        Put("Brick 4 × 2", Red, 1, 12, 1, Right);
        Put("Brick 4 × 2", Red, 3, 12, 1, Right);
        Put("Brick 2 × 2", Red, 2, 15, 2);
        Put("Brick 1 × 1", Cream, 1, 15, 4);
        Put("Round plate 1 × 1", Yellow, 5, 12, 0);
        Put("Round plate 1 × 1", Yellow, 0, 12, 5);
        Put("Round plate 1 × 1", Yellow, 5, 12, 5);

        Step("Tile the front eaves");
        for (var at = 1; at < 5; at += 2) Put("Slope 2 × 1", Red, 5, 12, at, Right);
        for (var at = 1; at < 5; at += 2) Put("Slope 2 × 1", Red, at, 12, 5, Front);

        Step("Tile the back eaves");
        TurnAround();
        for (var at = 1; at < 5; at += 2) Put("Slope 2 × 1", Red, 0, 12, at, Left);
        for (var at = 1; at < 5; at += 2) Put("Slope 2 × 1", Red, at, 12, 0, Back);
        Put("Round plate 1 × 1", Yellow, 0, 12, 0);
        Put("Round tile 1 × 1", Red, 1, 15, 1);

        Step("Tile the top");
        Put("Slope 2 × 1", Red, 1, 15, 2, Left);
        Put("Slope 2 × 1", Red, 2, 15, 1, Back);

        Step("Finish the top and the chimney");
        TurnBack();
        Put("Slope 2 × 1", Red, 4, 15, 2, Right);
        Put("Slope 2 × 1", Red, 2, 15, 4, Front);
        Put("Brick 1 × 1", Cream, 1, 18, 4);
        Put("Round plate 1 × 1", Grey, 1, 21, 4);
        Put("Round plate 1 × 1", White, 1, 22, 4);
        Put("Round tile 1 × 1", White, 1, 23, 4);
        Put("Round tile 1 × 1", Red, 4, 15, 1);
        Put("Round tile 1 × 1", Red, 4, 15, 4);

        Step("Light the corners of the roof");
        for (var x = 0; x < 6; x += 5)
            for (var z = 0; z < 6; z += 5)
                Put("Round tile 1 × 1", ClearYellow, x, 13, z);

        Step("Set up the weather vane");
        var vane = Assemble("Weather vane", () =>
        {
            Step("Build the vane");
            Put("Round plate 1 × 1", Grey, 3, 18, 3);
            Put("Round brick 1 × 1", LightGrey, 3, 19, 3);
            Put("Plate 3 × 1", Orange, 2, 22, 3);
            Put("Round plate 1 × 1", Yellow, 4, 23, 3);
            Put("Tile 1 × 1", Orange, 2, 23, 3);
        });
        Lift(vane, 3);
        ShowTurn("BarrelArrow", new(3.5f, 20.5f, 3.5f), radius: 1.2f, degrees: 270, color: YellowArrow); // stands out on the red roof

        var lights = Step("Light the garden");
        var lantern = Assemble("Lantern", () =>
        {
            Step("Build the post");
            Put("Round plate 1 × 1", Grey, 7, 1, 4);
            Put("Round brick 1 × 1", White, 7, 2, 4);
            Step("Add the lamp");
            Put("Round plate 1 × 1", ClearYellow, 7, 5, 4);
            Put("Round tile 1 × 1", Grey, 7, 6, 4);
        });
        Again(lantern, -7, 3);

        var walk = Step("Let the duck walk");
        Piece? body = null;
        var duck = Assemble("Duck", () =>
        {
            Step("Build the duck");
            Put("Plate 2 × 1", Orange, 6, 1, 6, Right);
            body = Put("Brick 2 × 1", White, 6, 2, 6, Right);
            Put("Plate 2 × 1", Orange, 6, 5, 7, Right); // its beak
            Put("Brick 1 × 1", White, 6, 6, 7);
            Put("Round tile 1 × 1", White, 6, 5, 6);
        });
        Lift(duck, 2);
        ShowWay(new(7.5f, 1.2f, 9), length: 1.6f);

        var heart = Step("Give the duck its heart");
        Stick("81201_2", body!, Right);

        Step("Plant the flowers");
        Ghost([.. lights.AllPieces, .. walk.AllPieces, .. heart.AllPieces]);
        PutFlower(Yellow, 0, 6);
        PutFlower(Yellow, 6, 4);
        PutFlower(Red, 6, 5);

        Step("Plant flowers beside the duck");
        PutFlower(Pink, 7, 7);
        PutFlower(Pink, 7, 6);

        Look("EndOnHighView", "Done", () => Swap(door, "Open door 2 × 1 × 2"));
    }

    void PutFlower(int colour, int x, int z)
    {
        Put("Round plate 1 × 1", Green, x, 1, z);
        Put("Round plate 1 × 1", colour, x, 2, z);
    }

}
