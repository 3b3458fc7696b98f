namespace Sets;

/// <summary>A crooked house by moonlight. When it stands, the builder chooses one of two towers.</summary>
internal sealed class MoonManor() : BuildingSet("Moon Manor")
{
    private IReadOnlyList<Piece> house = [];

    public override IReadOnlyList<Piece> Shown => Instructions.First(made => made.Name == "Moon Tower").Root.AllPieces;

    protected override void Plan()
    {
        var manor = Instruct("Moon Manor", Build);
        house = AllPieces;
        var moon = Instruct("Moon Tower", BuildMoonTower);
        var bell = Instruct("Bell Tower", BuildBellTower);
        Choose(manor, "Which tower?", moon, bell);
    }

    protected override void Build()
    {
        Step("Lay the ground");
        Put("Plate 8 × 8", Purple, 0, 0, 0); // too large for a bag

        Bag = 1;
        Step("Lay the path");
        Put("Tile 2 × 2", Lilac, 6, 1, 2);
        Put("Tile 2 × 1", Lilac, 5, 1, 2, Right);

        Step("Begin the walls");
        Put("Brick 4 × 1", Lilac, 1, 1, 1);
        Put("Brick 2 × 1", Lilac, 1, 1, 2, Right);
        Put("Brick 4 × 1", Lilac, 1, 1, 4);

        Step("Set in the door");
        Put("Door 2 × 1 × 2", Night, 4, 1, 2, Right, Purple, Yellow);
        ShowOpening(new(5, 2.2f, 2), Right);

        Step("Set in the windows");
        Put("Window 2 × 1 × 2", Night, 2, 4, 4, Front, ClearYellow);
        Put("Brick 1 × 1", Lilac, 1, 4, 4);
        Put("Brick 1 × 1", Lilac, 4, 4, 4);

        Step("Raise the walls");
        Put("Brick 4 × 1", Lilac, 1, 4, 1);
        Put("Brick 2 × 1", Lilac, 1, 4, 2, Right);
        Put("Brick 1 × 1", Lilac, 1, 7, 4);
        Put("Brick 1 × 1", Lilac, 4, 7, 4);

        Step("Finish the walls");
        Put("Brick 4 × 1", Lilac, 1, 7, 1);
        Put("Brick 2 × 1", Lilac, 1, 7, 2, Right);
        Put("Brick 2 × 1", Lilac, 4, 7, 2, Right);

        Bag = 2;
        Step("Lay the roof");
        Put("Plate 6 × 6", Night, 0, 10, 0);

        Step("Raise the roof");
        Put("Brick 4 × 2", Night, 1, 11, 1);
        Put("Brick 4 × 2", Night, 1, 11, 3);

        Step("Tile the front eaves");
        Row("Slope 2 × 1", Purple, 1, 11, 5, 2);
        Row("Slope 2 × 1", Purple, 5, 11, 1, 2, Right);
        Put("Round brick 1 × 1", Night, 5, 11, 5);

        Step("Tile the back eaves");
        TurnAround();
        Row("Slope 2 × 1", Purple, 1, 11, 0, 2, Back);
        Row("Slope 2 × 1", Purple, 0, 11, 1, 2, Left);
        Put("Round brick 1 × 1", Night, 0, 11, 0);

        Step("Put spikes on the corners");
        TurnBack();
        Put("Round brick 1 × 1", Night, 0, 11, 5);
        Put("Round brick 1 × 1", Night, 5, 11, 0);
        Put("Round plate 1 × 1", ClearYellow, 5, 14, 5);
        Put("Round plate 1 × 1", ClearYellow, 0, 14, 5);
        Put("Round plate 1 × 1", ClearYellow, 5, 14, 0);

        Bag = 3;
        Step("Plant the crooked tree");
        LookWith("StandardReverse");
        Piece root = null!;
        var tree = Assemble("Crooked tree", () =>
        {
            Step("Grow the trunk");
            root = Put("Round brick 1 × 1", Brown, 1, 1, 7);
            Put("Round brick 1 × 1", Brown, 1, 4, 7);
            Twist(1, 7, 250, () => Put("Plate 2 × 1", Brown, 1, 7, 7));

            Step("Grow crooked branches");
            Put("Round brick 1 × 1", Brown, 1, 8, 7);
            Twist(1, 7, 250, () => Put("Round plate 1 × 1", Brown, 2, 8, 7));
            Put("Round brick 1 × 1", Brown, 1, 11, 7);
            Twist(1, 7, 200, () => Put("Plate 3 × 1", Brown, 1, 14, 7));

            Step("Hang up the lantern");
            Twist(1, 7, 200, () =>
            {
                Put("Round plate 1 × 1", Brown, 1, 15, 7);
                Put("Round brick 1 × 1", ClearYellow, 3, 11, 7);
                Put("Round tile 1 × 1", Brown, 3, 15, 7);
            });
        });
        Lift(tree, 2, root);

        Step("Grow pumpkins and put up the fence");
        LookWith("Standard");
        var pumpkin = Assemble("Pumpkin", () =>
        {
            Step("Grow a pumpkin");
            Put("Click base 2 × 2", Green, 5, 1, 6);
            Put("Round brick 2 × 2", Orange, 5, 2, 6);
            Put("Round plate 1 × 1", Green, 5.5f, 5, 6.5f);
        });
        var fence = Assemble("Fence", () =>
        {
            Step("Set the posts");
            Put("Round brick 1 × 1", Night, 7, 1, 4);
            Put("Round brick 1 × 1", Night, 7, 1, 5);
            Step("Lay the rail");
            Put("Plate 2 × 1", Night, 7, 4, 4, Right);
            Put("Round plate 1 × 1", Lilac, 7, 5, 4);
            Put("Round plate 1 × 1", Lilac, 7, 5, 5);
        });
        Again(fence, 0, -4);
        Again(fence, Place.At(-4, 0, 3).Of(Around(7.5f, 4.5f, 90)));

        Step("Roll stones into the garden");
        Put("Brick 1 × 1", Lilac, 6, 1, 0);
        Put("Slope 1 × 1", Lilac, 6, 4, 0, Right);
        Put("Slope 1 × 1", Lilac, 6, 1, 1, Front);
        Put("Slope 1 × 1", Lilac, 7, 1, 6, Right);
        Put("Round plate 1 × 1", Night, 7, 1, 7);
        Put("Round plate 1 × 1", Pink, 7, 2, 7);
    }

    private void BuildMoonTower()
    {
        Bag = 4;
        Step("Take the manor");
        Take(house);

        Step("Put on the moon tower");
        Piece floor = null!, disc = null!;
        var tower = Assemble("Moon tower", () =>
        {
            Step("Begin the tower");
            floor = Put("Plate 4 × 4", Night, 1, 14, 1);
            Put("Brick 2 × 2", Lilac, 2, 15, 2);

            Step("Make a place for the moon");
            Put("Brick 2 × 1", Lilac, 2, 18, 2, Right);
            Put("Side-knob brick 2 × 1", Lilac, 3, 18, 2, Right);
            Put("Brick 2 × 2", Lilac, 2, 21, 2);

            Step("Put on the roof");
            Put("Plate 4 × 4", Night, 1, 24, 1);
            Put("Brick 2 × 2", Night, 2, 25, 2);
            Put("Slope 2 × 1", Purple, 4, 25, 2, Right);
            Put("Slope 2 × 1", Purple, 2, 25, 4, Front);

            Step("Finish the roof");
            TurnAround();
            Put("Slope 2 × 1", Purple, 1, 25, 2, Left);
            Put("Slope 2 × 1", Purple, 2, 25, 1, Back);

            Step("Put on the top");
            TurnBack();
            Put("Round plate 2 × 2", Purple, 2, 28, 2);
            Put("Round brick 1 × 1", Yellow, 2.5f, 29, 2.5f);
        });
        var moon = Assemble("Moon", () =>
        {
            Step("Build the moon, which shines in the dark");
            disc = Put("Round plate 2 × 2", Night, -1, 0, -1);
            Put("Round tile 2 × 2", Glow, -1, 1, -1);
        }, OnSide(4, 19.5f, 3, Right));
        // The moon follows once the tower stands.
        PullWithin(Lift([.. tower.AllPieces, .. moon.AllPieces], 3, floor), moon.AllPieces, new(2, 0, 0), disc);

        Step("Moonlight");
        Look("StartImageView", "Moon Tower", () => { });
        EndOnHigh();
    }

    private void BuildBellTower()
    {
        Bag = 5;
        Step("Take the manor again");
        Take(house);

        Step("Put on the bell tower");
        Piece floor = null!;
        var tower = Assemble("Bell tower", () =>
        {
            Step("Begin the tower");
            floor = Put("Plate 4 × 4", Night, 1, 14, 1);
            foreach (var (x, z) in Corners) Put("Round brick 1 × 1", Lilac, x, 15, z);

            Step("Raise the columns");
            foreach (var (x, z) in Corners) Put("Round brick 1 × 1", Lilac, x, 18, z);

            Step("Put on the roof");
            Piece plate = null!;
            var roof = Assemble("Bell and roof", () =>
            {
                Step("Take the roof");
                plate = Put("Plate 4 × 4", Night, 1, 21, 1);
                Step("Hang the bell below it");
                Turn(180, 0, 0);
                Put("Click wheel 2 × 2", Night, 2, 20, 2);
                Put("Round brick 2 × 2", Gold, 2, 17, 2);
                Step("Tile the back");
                TurnAround();
                Put("Brick 2 × 2", Night, 2, 22, 2);
                Put("Slope 2 × 1", Purple, 1, 22, 2, Left);
                Put("Slope 2 × 1", Purple, 2, 22, 1, Back);
                Step("Tile the front");
                TurnBack();
                Put("Slope 2 × 1", Purple, 4, 22, 2, Right);
                Put("Slope 2 × 1", Purple, 2, 22, 4, Front);
                Step("Put a star on it");
                foreach (var (x, z) in Corners.Skip(1)) Put("Round plate 1 × 1", ClearYellow, x, 22, z);
                Put("Click base 2 × 2", Purple, 2, 25, 2);
                Put("Round brick 1 × 1", Purple, 2.5f, 26, 2.5f);
                Put("Round plate 1 × 1", Yellow, 2.5f, 29, 2.5f);
            });
            Lift(roof, 2.5f, plate);
        });
        Lift(tower, 3, floor);

        Step("Ring the bell");
        LookWith("TokkelStandard"); // from further below
        ShowTurn("ArcArrow", new(3, 20, 3), radius: 2, degrees: 60, axis: Front, from: 150, bothWays: true);
        Look("StartImageView", "Bell Tower", () => { });
        EndOnHigh();
    }

    private static readonly (int X, int Z)[] Corners = [(1, 1), (4, 1), (1, 4), (4, 4)];
}
