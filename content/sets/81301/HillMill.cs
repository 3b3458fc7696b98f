namespace Sets;

/// <summary>A windmill whose cap turns into the wind: sub-builds within sub-builds, four copies around a hub, a wheel mounted
/// sideways at an angle.</summary>
internal sealed class HillMill() : BuildingSet("Hill Mill")
{
    protected override void Build()
    {
        Step("Lay the ground");
        Put("Plate 8 × 8", LightGreen, 0, 0, 0); // too large for a bag

        Bag = 1;
        Step("Raise the hill");
        Put("Plate 6 × 6", Green, 1, 1, 1);

        Step("Lay the foundation");
        Put("Brick 4 × 1", Sand, 2, 2, 2, Right);
        Put("Brick 4 × 1", Sand, 5, 2, 2, Right);
        Put("Brick 2 × 1", Sand, 3, 2, 2);

        Step("Set in the door");
        Put("Door 2 × 1 × 2", Blue, 3, 2, 5, Front, DarkBlue, Yellow);
        ShowOpening(new(5, 5, 6), Front);

        Step("Lay the steps to the door");
        Put("Tile 2 × 1", Sand, 3, 2, 6);
        Put("Tile 2 × 1", Sand, 3, 1, 7);

        Step("Build the walls");
        Put("Brick 4 × 1", Sand, 2, 5, 2);
        Put("Brick 2 × 1", Sand, 2, 5, 3, Right);
        Put("Brick 2 × 1", Sand, 5, 5, 3, Right);
        Put("Brick 1 × 1", Sand, 2, 5, 5);
        Put("Brick 1 × 1", Sand, 5, 5, 5);

        Step("Lean stones against the wall");
        Put("Slope 2 × 1", LightGrey, 6, 2, 2, Right);
        Put("Slope 2 × 1", LightGrey, 6, 2, 4, Right);
        Put("Slope 1 × 1", LightGrey, 2, 2, 6);
        Put("Slope 1 × 1", LightGrey, 5, 2, 6);

        Step("Lean stones against the back");
        TurnAround();
        Put("Slope 2 × 1", LightGrey, 1, 2, 2, Left);
        Put("Slope 2 × 1", LightGrey, 1, 2, 4, Left);
        Put("Slope 2 × 1", LightGrey, 2, 2, 1, Back);
        Put("Slope 2 × 1", LightGrey, 4, 2, 1, Back);

        Bag = 2;
        Step("Raise the tower");
        TurnBack();
        Put("Brick 4 × 1", Cream, 2, 8, 2, Right);
        Put("Brick 4 × 1", Cream, 5, 8, 2, Right);
        Put("Brick 2 × 1", Cream, 3, 8, 2);
        Put("Brick 2 × 1", Cream, 3, 8, 5);

        Step("Set in the window");
        Put("Window 2 × 1 × 2", White, 3, 11, 5, Front, ClearBlue);
        Put("Brick 1 × 1", Cream, 2, 11, 5);
        Put("Brick 1 × 1", Cream, 5, 11, 5);

        Step("Build around the window");
        Put("Brick 4 × 1", Cream, 2, 11, 2);
        Put("Brick 2 × 1", Cream, 2, 11, 3, Right);
        Put("Brick 2 × 1", Cream, 5, 11, 3, Right);

        Step("Finish the tower");
        Put("Brick 4 × 1", Cream, 2, 14, 2, Right);
        Put("Brick 4 × 1", Cream, 5, 14, 2, Right);
        Put("Brick 2 × 1", Cream, 3, 14, 2);

        Step("Close the tower");
        Put("Plate 4 × 4", White, 2, 17, 2);
        Put("Click base 2 × 2", Grey, 3, 18, 3);

        Step("Put on the cap");
        Piece wheel = null!;
        var cap = Assemble("Cap", () =>
        {
            Step("Begin the cap");
            Put("Plate 4 × 4", White, 2, 20, 2);

            Step("Hang the wheel below it");
            Turn(180, 0, 0);
            wheel = Put("Click wheel 2 × 2", Grey, 3, 19, 3);

            Step("Build the walls of the cap");
            TurnBack();
            Put("Side-knob brick 2 × 1", Cream, 5, 21, 3, Right);
            Put("Brick 4 × 1", Cream, 2, 21, 5);
            Put("Brick 4 × 1", Cream, 2, 21, 2);
            Put("Brick 2 × 1", Cream, 2, 21, 3, Right);

            Step("Lay the roof");
            Put("Plate 6 × 6", Blue, 1, 24, 1);

            Step("Raise the roof");
            Put("Brick 4 × 2", DarkBlue, 2, 25, 2);
            Put("Brick 4 × 2", DarkBlue, 2, 25, 4);
            Put("Brick 2 × 2", Blue, 3, 28, 3);

            Step("Top it with a ball");
            Put("Round plate 2 × 2", DarkBlue, 3, 31, 3);
            Put("Round plate 1 × 1", Yellow, 3.5f, 32, 3.5f);
        });
        Lift(cap, 3, wheel);
        foreach (var (x, z) in new[] { (2, 2), (2, 6), (6, 2), (6, 6) }) Line(new(x, 20, z), new(x, 29, z));
        Behave("clickIntoPlace");

        Step("Turn the cap into the wind");
        ShowTurn("BarrelArrow", new(4, 18.5f, 4), radius: 2.7f, degrees: 90, from: 90, bothWays: true);

        Bag = 3;
        Step("Put on the sails");
        Piece axle = null!;
        var sails = Assemble("Sails", () =>
        {
            Step("Begin the wheel");
            axle = Put("Round brick 1 × 1", Steel, -0.5f, 0, -0.5f);
            Put("Click wheel 2 × 2", White, -1, 3, -1);

            Step("Add the four sails");
            var sail = Assemble("Sail", () =>
            {
                Step("Cover a beam with cloth");
                Put("Plate 4 × 1", Brown, 0, 4, 0);
                Put("Tile 2 × 2", White, 1, 5, 0);
                Put("Tile 2 × 1", White, 3, 5, 0, Right);
            });
            var copies = new[] { Again(sail, Around(0, 0, 90)), Again(sail, Around(0, 0, 180)), Again(sail, Around(0, 0, 270)) };

            Step("All beams meet in the middle");
            Behave("rightVsWrong");
            Look("ExtraView", "Right", () => { });
            Look("ExtraView", "Wrong", () => Misplace(copies[2], Place.At(0, 0, 1)));

            Step("Hold them together");
            Put("Round tile 2 × 2", Red, -1, 5, -1);
        }, OnSide(6, 22.5f, 4, Right, 20));
        Pull(sails.AllPieces, new(2.5f, 0, 0), axle);

        Step("Let the wind blow");
        ShowTurn("ArcArrow", new(8.6f, 22.5f, 4), radius: 2.2f, degrees: 100, axis: Right, from: 20);

        Step("Fill the sacks with flour and plant the flowers");
        var sack = Assemble("Sack", () =>
        {
            Step("Fill a sack");
            Put("Round brick 1 × 1", Cream, 6, 2, 6);
            Put("Round tile 1 × 1", White, 6, 5, 6);
        });
        Again(sack, -5, 0);
        var flower = Assemble("Flower", () =>
        {
            Step("Plant a flower");
            Put("Round plate 1 × 1", Green, 7, 1, 5);
            Put("Round plate 1 × 1", Red, 7, 2, 5);
        });
        Again(flower, 0, -2);
        Again(flower, -1, 2);
        Again(flower, -6, 2);

        Step("Plant the bush");
        Put("Round brick 1 × 1", Green, 7, 1, 7);
        Put("Round plate 1 × 1", LightGreen, 7, 4, 7);
        Put("Round plate 1 × 1", Green, 7, 1, 6);
        Put("Round plate 1 × 1", Yellow, 7, 2, 6);
        Put("Round plate 1 × 1", Green, 0, 1, 7);
        Put("Round plate 1 × 1", Yellow, 0, 2, 7);

        Step("Put up the fence");
        TurnAround();
        var fence = Assemble("Fence", () =>
        {
            Step("Set two posts");
            Put("Round brick 1 × 1", Brown, 0, 1, 0);
            Put("Round brick 1 × 1", Brown, 3, 1, 0);
            Step("Lay the rail");
            Put("Tile 4 × 1", Brown, 0, 4, 0);
        });
        Again(fence, 4, 0);
        Again(fence, Place.At(0, 0, 1).Of(Around(0.5f, 0.5f, -90)));

        Step("The mill is ready");
        TurnBack();
        EndOnHigh();
    }
}
