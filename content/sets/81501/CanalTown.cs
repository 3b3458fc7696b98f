namespace Sets;

/// <summary>A thousand bricks for two builders: each builds one half of a town, then both push them together.</summary>
internal sealed class CanalTown() : BuildingSet("Canal Town", 16, 32)
{
    protected override void Plan()
    {
        var north = Instruct("North Quay", BuildNorth);
        var count = AllPieces.Count;
        var south = Instruct("South Quay", BuildSouth);
        var together = Instruct("Canal Town", () =>
        {
            Step("Push the halves together");
            Take(AllPieces);
            Pull(AllPieces.Skip(count), new(0, 0, 4));

            Step("The town is whole");
            EndOnHigh();
        });
        Share(together, north, south);
    }

    private void BuildNorth()
    {
        Bag = 0;
        Step("Lay the ground");
        Put("Plate 16 × 16", LightGreen, 0, 0, 0); // too large for a bag

        Bag = 1;
        BuildCanal(0, bridge: 7, boats: [2, 12]);
        BuildBridge(6);

        Bag = 2;
        Step("Build the northern houses");
        var red = BuildHouse("Red house", 0, Red, White, DarkBlue, Night, floors: 3);
        Bag = 3;
        var yellow = BuildHouse("Yellow house", 4, Yellow, White, Green, Brown, floors: 4);
        var houses = new[] { red, Again(red, 0, 12), yellow, Again(yellow, 0, 4) };
        Lift(houses.SelectMany(house => house.AllPieces), 4, [.. houses.Select(house => house.AllPieces[0])]);

        Bag = 4;
        BuildPots(0);
        BuildQuay(path: 7, stall: 1, Red, White, tulips: 10);
        BuildBoats(2, 12, Red, Brown);
        Step("The northern half is ready");
        EndOnHigh();
    }

    private void BuildSouth()
    {
        Bag = 0;
        Step("Lay the other ground");
        Put("Plate 16 × 16", LightGreen, 0, 0, 16); // too large for a bag

        Bag = 5;
        BuildCanal(16, bridge: 23, boats: [18, 28]);
        BuildBridge(22);

        Bag = 6;
        Step("Build the southern houses");
        var azure = BuildHouse("Azure house", 16, Azure, White, Red, DarkBlue, floors: 4);
        Bag = 7;
        var orange = BuildHouse("Orange house", 20, Orange, White, DarkGreen, Brown, floors: 3);
        var houses = new[] { azure, Again(azure, 0, 8), orange };
        Lift(houses.SelectMany(house => house.AllPieces), 4, [.. houses.Select(house => house.AllPieces[0])]);

        Bag = 8;
        BuildTower(28);

        Bag = 9;
        BuildPots(16);
        BuildQuay(path: 23, stall: 27, Blue, Yellow, tulips: 16);
        BuildBoats(18, 28, DarkBlue, Sand);
        Step("The southern half is ready");
        EndOnHigh();
    }

    private void BuildCanal(int z, int bridge, int[] boats)
    {
        Step("Pave the street");
        for (var i = z; i < z + 16; i += 4)
        {
            Put("Tile 4 × 1", LightGrey, 5, 1, i, Right);
            Put("Tile 2 × 1", LightGrey, 4, 1, i + 1, Right);
        }

        // Water has no knobs, except where something stands in it.
        foreach (var part in Enumerable.Range(0, 4))
        {
            Step(part == 0 ? "Let in the water" : "Let in more water");
            if (part == 0) LookFrom("Map", new(0.1f, 30, 0), orthographicSize: 8);
            for (var i = part * 4; i < part * 4 + 4; i++)
            {
                var at = z + i;
                if (Math.Abs(at - bridge - 0.5f) < 2)
                {
                    Put("Plate 1 × 1", Azure, 7, 1, at);
                    Put("Tile 2 × 1", Azure, 8, 1, at);
                    Put("Plate 1 × 1", Azure, 10, 1, at);
                }
                else if (!boats.Contains(at) && !boats.Contains(at - 1)) Put("Tile 4 × 1", Azure, 7, 1, at);
                else
                {
                    Put("Tile 1 × 1", Azure, 7, 1, at);
                    if (boats.Contains(at)) Put("Click base 2 × 2", Azure, 8, 1, at);
                    Put("Tile 1 × 1", Azure, 10, 1, at);
                }
            }
        }

        Step("Wall in the canal");
        LookWith("Standard");
        var wall = Assemble("Wall", () =>
        {
            Step("Build a piece of the wall");
            Put("Plate 4 × 1", Grey, 6, 1, z, Right);
            Put("Tile 4 × 1", LightGrey, 6, 2, z, Right);
        });
        Again(wall, 5, 0);
        Again(wall, 0, 12);
        Again(wall, 5, 12);
        var end = Assemble("Short wall", () =>
        {
            Step("Build a short piece");
            Put("Plate 2 × 1", Grey, 6, 1, z + 4, Right);
            Put("Tile 2 × 1", LightGrey, 6, 2, z + 4, Right);
        });
        Again(end, 5, 0);
        Again(end, 0, 6);
        Again(end, 5, 6);
    }

    private void BuildBridge(int z)
    {
        Step("Build the bridge");
        var bridge = Assemble("Bridge", () =>
        {
            Step("Span the arches");
            for (var i = 0; i < 4; i++) Put("Arch 4 × 1", Sand, 7, 2, z + i);

            Step("Lay the way");
            Put("Plate 4 × 4", Sand, 7, 5, z);
            Put("Tile 2 × 2", LightGrey, 7, 6, z + 1);
            Put("Tile 2 × 2", LightGrey, 9, 6, z + 1);

            Step("Put up the railings");
            var railing = Assemble("Railing", () =>
            {
                Step("Build a railing");
                for (var x = 7; x < 11; x++) Put("Round plate 1 × 1", White, x, 6, z);
                Put("Tile 4 × 1", White, 7, 7, z);
            });
            Again(railing, 0, 3);
        });
        Lift(bridge, 2, bridge.AllPieces[3]);

        Step("Lay the ramps");
        var ramp = Assemble("Ramp", () =>
        {
            Step("Build a ramp");
            Put("Plate 4 × 1", Grey, 11, 1, z, Right);
            Put("Plate 2 × 1", Sand, 11, 2, z + 1, Right);
            Put("Slope 2 × 1", Sand, 11, 3, z + 1, Right);
            Put("Brick 1 × 1", Sand, 11, 2, z);
            Put("Brick 1 × 1", Sand, 11, 2, z + 3);
        });
        Again(ramp, Around(9, z + 2, 180));
    }

    private SubBuild BuildHouse(string title, int z, int wall, int trim, int door, int roof, int floors)
    {
        return Assemble(title, () =>
        {
            Step("Begin the ground floor");
            Put("Plate 4 × 4", trim, 0, 1, z);
            BuildCourse(z, 2, wall);
            Step("Set in the door");
            Put("Door 2 × 1 × 2", trim, 3, 2, z + 1, Right, door, Yellow);
            Step("Finish the ground floor");
            BuildCourse(z, 5, wall);

            Step("Put on the upper floors");
            var floor = Assemble("Floor", () =>
            {
                Step("Lay the floor and begin the walls");
                Put("Plate 4 × 4", trim, 0, 8, z);
                BuildCourse(z, 9, wall);
                Step("Set in the window and finish the walls");
                Put("Window 2 × 1 × 2", trim, 3, 9, z + 1, Right, ClearBlue);
                BuildCourse(z, 12, wall);
            });
            for (var i = 2; i < floors; i++) Again(floor, 0, 0, 7 * (i - 1));

            var y = 2 + 7 * floors;
            Step("Begin the stepped gables");
            Frame("inBrick");
            Put("Plate 4 × 4", trim, 0, y - 1, z);
            Put("Brick 4 × 1", wall, 3, y, z, Right);
            Put("Brick 4 × 1", wall, 0, y, z, Right);
            Put("Brick 2 × 2", roof, 1, y, z + 1);
            Put("Slope 2 × 1", roof, 1, y, z + 3);

            Step("Raise the gables");
            Frame("inBrick");
            Put("Brick 2 × 1", wall, 3, y + 3, z + 1, Right);
            Put("Brick 2 × 1", wall, 0, y + 3, z + 1, Right);
            Put("Slope 2 × 1", roof, 1, y + 3, z + 2);

            Step("Cover the steps");
            Frame("inBrick");
            Put("Tile 2 × 1", trim, 3, y + 6, z + 1, Right);
            Put("Tile 2 × 1", trim, 0, y + 6, z + 1, Right);
            foreach (var x in new[] { 0, 3 })
                for (var i = z; i <= z + 3; i += 3) Put("Tile 1 × 1", trim, x, y + 3, i);

            Step("Tile the other side");
            Frame("inBrick");
            TurnAround();
            Put("Slope 2 × 1", roof, 1, y, z, Back);
            Put("Slope 2 × 1", roof, 1, y + 3, z + 1, Back);
        });
    }

    /// <summary>One layer of a wall of 4 × 4, open where the door or window comes.</summary>
    private void BuildCourse(int z, int y, int colour)
    {
        Put("Brick 4 × 1", colour, 0, y, z, Right);
        Put("Brick 2 × 1", colour, 1, y, z);
        Put("Brick 2 × 1", colour, 1, y, z + 3);
        Put("Brick 1 × 1", colour, 3, y, z);
        Put("Brick 1 × 1", colour, 3, y, z + 3);
    }

    private void BuildPots(int z)
    {
        Step("Put flowers beside the doors");
        Frame("inBrick");
        var pot = Assemble("Flower pot", () =>
        {
            Step("Plant a flower pot");
            Put("Round brick 1 × 1", Brown, 4, 1, z);
            Put("Round plate 1 × 1", Green, 4, 4, z);
            Put("Round plate 1 × 1", Pink, 4, 5, z);
        });
        for (var i = 1; i < 8; i++) Again(pot, 0, i / 2 * 4 + i % 2 * 3);
    }

    private void BuildTower(int z)
    {
        Step("Put up the tower");
        var tower = Assemble("Tower", () =>
        {
            Step("Begin the tower");
            Put("Plate 4 × 4", Grey, 0, 1, z);
            BuildCourse(z, 2, Sand);
            Step("Set in the gate and finish the ground floor");
            Put("Door 2 × 1 × 2", White, 3, 2, z + 1, Right, Brown, Yellow);
            BuildCourse(z, 5, Sand);

            Step("Put on the upper floors");
            var floor = Assemble("Tower floor", () =>
            {
                Step("Lay the floor and begin the walls");
                Put("Plate 4 × 4", Grey, 0, 8, z);
                BuildCourse(z, 9, Sand);
                Step("Set in the window and finish the walls");
                Put("Window 2 × 1 × 2", Brown, 3, 9, z + 1, Right, ClearYellow);
                BuildCourse(z, 12, Cream);
            });
            for (var i = 1; i < 5; i++) Again(floor, 0, 0, 7 * i);

            const int y = 44;
            Step("Build the clock room");
            Frame("inBrick");
            Put("Plate 4 × 4", Grey, 0, y - 1, z);
            Put("Brick 4 × 1", Cream, 0, y, z, Right);
            Put("Brick 2 × 1", Cream, 1, y, z);
            Put("Brick 2 × 1", Cream, 1, y, z + 3);
            Put("Side-knob brick 2 × 1", Cream, 3, y, z + 1, Right);
            Put("Brick 1 × 1", Cream, 3, y, z);
            Put("Brick 1 × 1", Cream, 3, y, z + 3);

            Step("Close the clock room");
            Frame("inBrick");
            Put("Brick 4 × 1", Cream, 0, y + 3, z);
            Put("Brick 4 × 1", Cream, 0, y + 3, z + 3);
            Put("Brick 2 × 1", Cream, 0, y + 3, z + 1, Right);
            Put("Brick 2 × 1", Cream, 3, y + 3, z + 1, Right);

            Step("Lay its ceiling");
            Frame("inBrick");
            Put("Plate 4 × 4", Grey, 0, y + 6, z);

            Step("Hang the clock");
            Frame("inBrick");
            Piece face = null!;
            var clock = Assemble("Clock", () =>
            {
                Step("Build a clock");
                face = Put("Round plate 2 × 2", DarkBlue, -1, 0, -1);
                Print("81501_clock", Put("Printed round tile 2 × 2", White, -1, 1, -1));
            }, OnSide(4, y + 1.5f, z + 2, Right));
            Pull(clock.AllPieces, new(2, 0, 0), face);

            Step("Set up the belfry");
            Frame("inBrick");
            for (var up = 7; up < 13; up += 3)
                foreach (var (x, at) in new[] { (0, z), (3, z), (0, z + 3), (3, z + 3) })
                    Put("Round brick 1 × 1", White, x, y + up, at);

            Step("Put on the spire");
            Piece roof = null!;
            var spire = Assemble("Spire", () =>
            {
                Step("Take the roof");
                roof = Put("Plate 6 × 6", DarkBlue, -1, y + 13, z - 1);
                Step("Hang the bell below it");
                Turn(180, 0, 0);
                Put("Round plate 1 × 1", Grey, 1, y + 12, z + 1);
                Put("Round brick 1 × 1", Yellow, 1, y + 9, z + 1);
                Step("Raise the spire");
                TurnBack();
                Put("Brick 4 × 2", DarkBlue, 0, y + 14, z);
                Put("Brick 4 × 2", DarkBlue, 0, y + 14, z + 2);
                Put("Brick 2 × 2", DarkBlue, 1, y + 17, z + 1);
                Step("Tile the front");
                Row("Slope 2 × 1", Blue, 4, y + 14, z, 2, Right);
                Row("Slope 2 × 1", Blue, 0, y + 14, z + 4, 2);
                Put("Slope 2 × 1", Blue, 3, y + 17, z + 1, Right);
                Put("Slope 2 × 1", Blue, 1, y + 17, z + 3);
                Step("Tile the back");
                TurnAround();
                Row("Slope 2 × 1", Blue, -1, y + 14, z, 2, Left);
                Row("Slope 2 × 1", Blue, 0, y + 14, z - 1, 2, Back);
                Put("Slope 2 × 1", Blue, 0, y + 17, z + 1, Left);
                Put("Slope 2 × 1", Blue, 1, y + 17, z, Back);
                Step("Gild the corners and the top");
                TurnBack();
                foreach (var (x, at) in new[] { (-1, z - 1), (4, z - 1), (-1, z + 4), (4, z + 4) }) Put("Round brick 1 × 1", Yellow, x,
                    y + 14, at);
                Put("Round plate 2 × 2", Blue, 1, y + 20, z + 1);
                Put("Round brick 1 × 1", Yellow, 1.5f, y + 21, z + 1.5f);
                Put("Round plate 1 × 1", ClearYellow, 1.5f, y + 24, z + 1.5f);
            });
            Lift(spire, 3, roof);
        });
        Lift(tower, 4);
    }

    /// <summary>The green side of the canal: a way, a stall, trees, lanterns and tulips.</summary>
    private void BuildQuay(int path, int stall, int awning, int stripe, int tulips)
    {
        Step("Lay the way to the bridge");
        Frame("inBrick");
        for (var x = 12; x < 16; x++) Put("Tile 2 × 1", x % 2 == 0 ? Sand : Cream, x, 1, path, Right);

        Step("Open the market");
        Frame("inBrick");
        var market = Assemble("Market stall", () =>
        {
            Step("Set up the posts");
            Put("Plate 4 × 2", Sand, 13, 1, stall, Right);
            Put("Brick 4 × 1", Brown, 14, 2, stall, Right);
            for (var y = 2; y < 8; y += 3)
                for (var i = 0; i < 4; i += 3) Put("Round brick 1 × 1", White, 13, y, stall + i);

            Step("Lay out the wares");
            int[] wares = [Red, Orange, LightGreen, Yellow];
            for (var i = 0; i < 4; i++) Put("Round plate 1 × 1", wares[i], 14, 5, stall + i);

            Step("Stretch the awning");
            Put("Plate 4 × 2", White, 13, 8, stall, Right);
            Put("Tile 4 × 1", awning, 13, 9, stall, Right);
            for (var i = 0; i < 4; i++) Put("Slope 1 × 1", i % 2 == 0 ? awning : stripe, 14, 9, stall + i, Right);
        });
        Lift(market, 3);

        Step("Bring crates full of fruit");
        LookFrom("Market", new(0, 14, 6)); // the stall stands in front of the crates
        var crate = Assemble("Crate", () =>
        {
            Step("Fill a crate");
            Put("Brick 1 × 1", Sand, 12, 1, stall);
            Put("Round plate 1 × 1", Orange, 12, 4, stall);
        });
        for (var i = 1; i < 4; i++) Again(crate, 0, i);
        var bush = Assemble("Bush", () =>
        {
            Step("Plant a bush");
            Put("Round brick 1 × 1", Green, 15, 1, stall);
            Put("Round plate 1 × 1", LightGreen, 15, 4, stall);
            Put("Round tile 1 × 1", White, 15, 5, stall);
        });
        Again(bush, 0, 3);
        Again(bush, -3, -1);
        Again(bush, -3, 4);
        FrameRange([.. market.AllPieces, .. AllPieces.TakeLast(20)]);

        Step("Plant the tulips");
        LookWith("Standard");
        int[] colours = tulips == 10 ? [Red, Yellow, Pink] : [White, Red, Yellow];
        for (var i = 0; i < 3; i++)
        {
            var row = Assemble("Row of tulips", () =>
            {
                Step("Dig a bed");
                Put("Plate 4 × 1", Brown, 12, 1, tulips + i);
                for (var x = 12; x < 16; x++) Put("Round plate 1 × 1", Green, x, 2, tulips + i);
                Step("Let it bloom");
                for (var x = 12; x < 16; x++) Put("Round plate 1 × 1", colours[i], x, 3, tulips + i);
            });
            Again(row, 0, 3);
        }
        FrameRange(AllPieces.TakeLast(72));

        Step("Plant trees and light lanterns");
        LookFrom("Trees", new(12, 12, 6)); // the lanterns stand in front of the trees
        Frame("inBrick");
        var tree = Assemble("Tree", () =>
        {
            Step("Grow the trunk");
            Put("Round brick 1 × 1", Brown, 13, 1, path - 1);
            Put("Round brick 1 × 1", Brown, 13, 4, path - 1);
            Put("Round brick 2 × 2", Green, 12.5f, 7, path - 1.5f);
            Step("Grow the crown");
            Put("Round brick 2 × 2", Green, 12.5f, 10, path - 1.5f);
            Put("Round brick 1 × 1", Green, 13, 13, path - 1);
        });
        Again(tree, 0, 3);
        var lantern = Assemble("Lantern", () =>
        {
            Step("Build a lantern");
            Put("Round brick 1 × 1", Night, 15, 1, path - 1);
            Put("Round brick 1 × 1", Night, 15, 4, path - 1);
            Put("Round plate 1 × 1", ClearYellow, 15, 7, path - 1);
            Put("Round tile 1 × 1", Night, 15, 8, path - 1);
        });
        Again(lantern, 0, 3);
    }

    private void BuildBoats(int first, int second, int hull, int inside)
    {
        Step("Moor the boats");
        LookWith("Standard");
        Frame("inBrick");
        Piece keel = null!;
        var boat = Assemble("Boat", () =>
        {
            Step("Build the hull");
            keel = Put("Click wheel 2 × 2", inside, -1, 0, -1);
            Put("Plate 4 × 2", hull, -1, 1, -2, Right);
            Put("Slope 2 × 1", hull, -1, 2, -2, Back);
            Put("Slope 2 × 1", hull, -1, 2, 1);
            Step("Load the boat");
            Put("Brick 2 × 1", Brown, -1, 2, -1);
            Put("Brick 2 × 1", Brown, -1, 2, 0);
            Put("Round plate 1 × 1", Green, -1, 5, 0);
            Put("Round plate 1 × 1", Pink, -1, 6, 0);
            Put("Round plate 1 × 1", Green, 0, 5, 0);
            Put("Round plate 1 × 1", Yellow, 0, 6, 0);
            Put("Round tile 1 × 1", Orange, -1, 5, -1);
        }, Place.At(9, 2, first + 1, 12));
        Again(boat, Place.At(0, 0, second - first).Of(Around(9, first + 1, -25)));
        Lift(boat, 2, keel);
    }
}
