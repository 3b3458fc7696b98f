namespace Sets;

/// <summary>
/// A log cabin under deep snow. It is furnished before the roof goes on; the builder chooses where the snowman stands.
/// </summary>
internal sealed class SnowCabin() : BuildingSet("Snow Cabin")
{
    public override bool IsStory => true;

    protected override void Build()
    {
        Step("Lay the snow");
        Put("Plate 8 × 8", White, 0, 0, 0); // too large for a bag

        Bag = 1;
        Step("Clear the path");
        for (var x = 5; x < 8; x++) Put("Tile 2 × 1", LightGrey, x, 1, 2, Right);

        Step("Let the pond freeze");
        Put("Plate 3 × 2", Ice, 4, 1, 6);
        Put("Tile 2 × 1", Ice, 7, 1, 5, Right);
        Put("Tile 2 × 1", Ice, 5, 1, 5);
        Put("Tile 2 × 1", Ice, 3, 1, 6, Right);
        Put("Tile 1 × 1", Ice, 7, 1, 7);

        Step("Lay the floor");
        Put("Plate 2 × 2", Sand, 2, 1, 2);

        Step("Set up the corner posts");
        foreach (var (x, z) in Corners) Put("Round brick 1 × 1", Brown, x, 1, z);

        Step("Begin the walls");
        Put("Brick 2 × 1", Brown, 2, 1, 1);
        Put("Brick 2 × 1", Brown, 1, 1, 2, Right);
        Put("Brick 2 × 1", Brown, 2, 1, 4);

        Step("Set in the door");
        var door = Put("Door 2 × 1 × 2", Blue, 4, 1, 2, Right, DarkBlue, Yellow);
        ShowOpening(new(5, 2.2f, 2), Right);

        Step("Raise the posts");
        foreach (var (x, z) in Corners) Put("Round brick 1 × 1", Brown, x, 4, z);

        Step("Raise the walls");
        Put("Brick 2 × 1", Brown, 2, 4, 1);
        Put("Brick 2 × 1", Brown, 1, 4, 2, Right);
        Put("Window 2 × 1 × 2", Yellow, 2, 4, 4, Front, ClearYellow);

        Step("Finish the posts");
        foreach (var (x, z) in Corners) Put("Round brick 1 × 1", Brown, x, 7, z);

        Step("Finish the walls");
        Put("Brick 2 × 1", Brown, 2, 7, 1);
        Put("Brick 2 × 1", Brown, 1, 7, 2, Right);
        Put("Brick 2 × 1", Brown, 4, 7, 2, Right);

        Step("Stack the firewood");
        for (var x = 0; x < 2; x++)
        {
            Put("Round brick 1 × 1", Brown, x, 1, 5);
            Put("Round brick 1 × 1", Brown, x, 4, 5);
            Put("Round tile 1 × 1", Sand, x, 7, 5);
        }

        Step("Lay the beams");
        Put("Plate 4 × 1", Sand, 1, 10, 1);
        Put("Plate 4 × 1", Sand, 1, 10, 4);
        Put("Plate 2 × 1", Sand, 1, 10, 2, Right);
        Put("Plate 2 × 1", Sand, 4, 10, 2, Right);

        Bag = 3;
        var furnished = Step("Put the bed into the cabin");
        Bag = 2;
        Piece icicle = null!;
        var roof = Assemble("Roof", () =>
        {
            Step("Take the ceiling");
            Put("Plate 6 × 6", White, 0, 11, 0);

            Step("Hang icicles from it");
            Turn(180, 0, 0);
            for (var x = 0; x < 6; x++)
                icicle = Put(x % 2 == 0 ? "Round brick 1 × 1" : "Round plate 1 × 1", ClearBlue, x, x % 2 == 0 ? 8 : 10, 5);

            Step("Build the gable");
            TurnBack();
            Put("Brick 2 × 1", ClearYellow, 5, 12, 2, Right);
            Put("Brick 4 × 1", Brown, 2, 12, 1);
            Put("Brick 4 × 1", Brown, 2, 12, 4);
            Put("Brick 2 × 1", Brown, 0, 12, 1);
            Put("Brick 2 × 1", Brown, 0, 12, 4);
            Put("Brick 2 × 1", Brown, 0, 12, 2, Right);

            Step("Let it snow on the front");
            Row("Slope 2 × 1", White, 0, 12, 5, 3);

            Step("Let it snow on the back");
            TurnAround();
            Row("Slope 2 × 1", White, 0, 12, 0, 3, Back);

            Step("Raise the gable");
            Put("Brick 4 × 2", Brown, 2, 15, 2);
            Put("Brick 2 × 2", Brown, 0, 15, 2);
            Row("Slope 2 × 1", White, 0, 15, 1, 3, Back);

            Step("Let it snow on the front again");
            TurnBack();
            Row("Slope 2 × 1", White, 0, 15, 4, 3);

            Step("Lay ice on the ridge");
            Put("Tile 2 × 2", Ice, 4, 18, 2);
            Put("Tile 2 × 2", Ice, 2, 18, 2);

            Step("Build the chimney");
            Put("Plate 2 × 2", White, 0, 18, 2);
            Put("Brick 1 × 1", Grey, 1, 19, 2);
            Put("Brick 1 × 1", Grey, 1, 22, 2);
            Put("Round plate 1 × 1", White, 1, 25, 2);
            Put("Slope 1 × 1", White, 1, 19, 3);
            Put("Slope 1 × 1", White, 0, 19, 3);
            Put("Tile 1 × 1", White, 0, 19, 2);
        });

        Bag = 3;
        Assemble("Bed", () =>
        {
            Step("Make the bed");
            Put("Plate 2 × 1", Blue, 2, 2, 2);
            Put("Tile 1 × 1", White, 2, 3, 2);
            Put("Tile 1 × 1", Red, 3, 3, 2);
        });
        // The two walls before the camera, above their lowest bricks.
        var front = AllPieces.Where(piece =>
            piece == door || (piece.Bag == 1 && piece.Place.Position is { Y: > 1, Z: < 4 } at && (at.X > 3.2f || at.Z > 3.2f))).ToList();
        Ghost(front);

        Step("Light the stove");
        Ghost(front);
        Put("Brick 1 × 1", Grey, 2, 2, 3);
        Put("Round plate 1 × 1", Orange, 2, 5, 3);
        Put("Round tile 1 × 1", ClearYellow, 2, 6, 3);
        Behave("customEOP");
        Look("ExtraView", "Below the roof", () => AddIn(roof.AllPieces));

        var roofed = Step("Put on the roof");
        Lift(roof, 3, icicle);
        Without("Roof", roof.AllPieces, furnished, roofed);

        Step("Plant the pine");
        Assemble("Pine", () =>
        {
            Step("Grow the lowest branches");
            Put("Round brick 1 × 1", Brown, 0, 1, 7);
            Put("Round brick 2 × 2", Green, -0.5f, 4, 6.5f);
            Put("Round plate 2 × 2", White, -0.5f, 7, 6.5f);

            Step("Grow the top");
            Put("Round brick 2 × 2", Green, -0.5f, 8, 6.5f);
            Put("Round plate 2 × 2", White, -0.5f, 11, 6.5f);
            Put("Round brick 1 × 1", Green, 0, 12, 7);
            Put("Round tile 1 × 1", White, 0, 15, 7);
        });

        Step("Light the garden");
        var lantern = Assemble("Lantern", () =>
        {
            Step("Build a lantern");
            Put("Round brick 1 × 1", Brown, 6, 1, 4);
            Put("Round plate 1 × 1", ClearYellow, 6, 4, 4);
            Put("Round tile 1 × 1", White, 6, 5, 4);
        });
        Again(lantern, -4, 2);

        Step("Build the snowman");
        var snowman = Assemble("Snowman", () =>
        {
            Step("Roll two balls");
            Put("Round brick 2 × 2", White, 6, 1, 0);
            Put("Round plate 1 × 1", Red, 6.5f, 4, 0.5f);
            Put("Round brick 1 × 1", White, 6.5f, 5, 0.5f);

            Step("Give it a hat");
            Put("Round plate 2 × 2", Black, 6, 8, 0);
            Put("Round brick 1 × 1", Black, 6.5f, 9, 0.5f);
        });

        Step("Where does your snowman stand?");
        Behave("basicCustomization");
        Look("ExtraView", "On the ice", () => Misplace(snowman, Place.At(0, 0, 6)));
        Look("ExtraView", "Under the window", () => Misplace(snowman, Place.At(-3, 0, 6)));

        Step("Load the sledge");
        var sledge = Assemble("Sledge", () =>
        {
            Step("Build the sledge");
            Put("Plate 3 × 1", Brown, 4, 2, 6);
            Put("Plate 3 × 1", Brown, 4, 2, 7);
            Put("Plate 3 × 2", Red, 4, 3, 6);

            Step("Load it");
            Put("Brick 1 × 1", Yellow, 4, 4, 6);
            Put("Tile 1 × 1", Red, 4, 7, 6);
            Put("Brick 1 × 1", Azure, 4, 4, 7);
            Put("Tile 1 × 1", Yellow, 4, 7, 7);
        });
        Lift(sledge, 2, sledge.AllPieces[1]);

        Step("Off it goes");
        ShowWay(new(8, 2, 7), length: 1.8f, towards: 90);
        EndOnHigh();
    }

    private static readonly (int X, int Z)[] Corners = [(1, 1), (4, 1), (1, 4), (4, 4)];
}
