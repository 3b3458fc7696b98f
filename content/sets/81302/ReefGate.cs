namespace Sets;

/// <summary>A coral gate on the sea floor, full of small things that come more than once, some turned on a single knob.</summary>
internal sealed class ReefGate() : BuildingSet("Reef Gate")
{
    protected override void Build()
    {
        Step("Lay the sea floor");
        Put("Plate 8 × 8", Sand, 0, 0, 0); // too large for a bag

        Bag = 1;
        Step("Lay the way through the gate");
        Put("Tile 2 × 2", Cream, 6, 1, 3);
        Put("Tile 2 × 2", Cream, 4, 1, 3);
        Put("Tile 2 × 2", Cream, 2, 1, 3);

        Step("Build the pillars");
        var pillar = Assemble("Pillar", () =>
        {
            Step("Set the foot");
            Put("Brick 2 × 2", Orange, 3, 1, 1);
            Put("Click base 2 × 2", Orange, 3, 4, 1);

            Step("Raise the pillar");
            Put("Round brick 2 × 2", Red, 3, 5, 1);
            Put("Round brick 2 × 2", Orange, 3, 8, 1);
            Put("Click wheel 2 × 2", Red, 3, 11, 1);
            Put("Brick 2 × 2", Orange, 3, 12, 1);
        });
        Again(pillar, 0, 4);

        Step("Span the arches");
        Put("Arch 4 × 1", Azure, 3, 15, 2, Right);
        Put("Arch 4 × 1", Azure, 4, 15, 2, Right);
        Put("Brick 2 × 1", Azure, 3, 15, 1);
        Put("Brick 2 × 1", Azure, 3, 15, 6);

        Step("Compare the arch with the picture");
        Look("RealSizeView", "Arch", () => Turn(0, 90, 0));

        Bag = 2;
        Step("Lay the beams");
        Turn(0, 0, 0);
        Put("Plate 4 × 2", Blue, 3, 18, 0, Right);
        Put("Plate 4 × 2", Blue, 3, 18, 4, Right);

        Step("Crown the gate");
        var crown = Assemble("Crown", () =>
        {
            Step("Take the crown");
            Put("Plate 4 × 2", Azure, 3, 19, 2, Right);
            Put("Brick 2 × 2", Yellow, 3, 20, 3);

            Step("Set corals on it");
            Put("Slope 2 × 1", Yellow, 3, 23, 3, Back);
            Put("Slope 2 × 1", Yellow, 3, 23, 4, Front);
            Put("Round brick 1 × 1", Purple, 3, 20, 2);
            Put("Round brick 1 × 1", Purple, 4, 20, 5);
        });
        Lift(crown, 2.5f);

        Step("Grow snails on the beams");
        Frame("inBrick");
        Put("Round plate 1 × 1", Pink, 3, 23, 2);
        Put("Round plate 1 × 1", Pink, 4, 23, 5);
        Put("Round plate 1 × 1", Pink, 4, 19, 0);
        Put("Round tile 1 × 1", White, 4, 20, 0);
        Put("Round plate 1 × 1", Orange, 4, 19, 1);
        Put("Round plate 1 × 1", Orange, 4, 19, 7);
        Put("Round tile 1 × 1", White, 4, 20, 7);

        Bag = 3;
        Step("Strew shells on the sand");
        Put("Round tile 1 × 1", Pink, 7, 1, 7);
        Put("Round tile 1 × 1", Red, 3, 1, 7);
        Put("Round tile 1 × 1", Pink, 1, 1, 7);
        Put("Round tile 1 × 1", White, 6, 1, 5);

        Step("Find the treasure");
        var chest = Assemble("Chest", () =>
        {
            Step("Build the chest");
            Put("Brick 2 × 2", Brown, 6, 1, 1);
            Put("Plate 2 × 2", Gold, 6, 4, 1);

            Step("Fill it with gold");
            Put("Round plate 1 × 1", ClearYellow, 7, 5, 1);
            Put("Round tile 1 × 1", Gold, 7, 5, 2);
            Put("Slope 2 × 1", Brown, 6, 5, 1, Left);
        });
        Lift(chest, 2);

        Step("Let weed and corals grow");
        Ghost(chest.AllPieces); // a weed stands behind it
        var weed = Assemble("Weed", () =>
        {
            Step("Grow a weed");
            Put("Round brick 1 × 1", DarkGreen, 7, 1, 0);
            Put("Round brick 1 × 1", Green, 7, 4, 0);
            Twist(7, 0, 30, () => Put("Plate 2 × 1", Green, 7, 7, 0));
            Put("Round brick 1 × 1", DarkGreen, 7, 8, 0);
            Put("Round plate 1 × 1", LightGreen, 7, 11, 0);
        });
        Again(weed, Place.At(-2, 0, 0).Of(Around(7.5f, 0.5f, 140)));
        Again(weed, Place.At(-7, 0, 7).Of(Around(7.5f, 0.5f, 190)));
        var coral = Assemble("Coral", () =>
        {
            Step("Grow a coral");
            Put("Round brick 1 × 1", Purple, 5, 1, 7);
            Twist(5, 7, 45, () =>
            {
                Put("Plate 3 × 1", Purple, 4, 4, 7);
                Put("Round brick 1 × 1", Purple, 4, 5, 7);
                Put("Round plate 1 × 1", Pink, 4, 8, 7);
                Put("Round plate 1 × 1", Purple, 6, 5, 7);
                Put("Round plate 1 × 1", Pink, 6, 6, 7);
            });
        });
        Again(coral, Place.At(-4, 0, -2).Of(Around(5.5f, 7.5f, 20)));

        Step("Let the fish swim");
        var fish = Assemble("Fish", () =>
        {
            Step("Let bubbles rise");
            Put("Round brick 1 × 1", ClearBlue, 7, 1, 6);
            Put("Round brick 1 × 1", ClearBlue, 7, 4, 6);

            Step("Build the fish");
            Twist(7, 6, 45, () =>
            {
                Put("Plate 3 × 1", Yellow, 6, 7, 6);
                Put("Slope 1 × 1", Yellow, 7, 8, 6, Left);
                Put("Slope 1 × 1", Yellow, 8, 8, 6, Right);
                Put("Slope 1 × 1", Orange, 6, 8, 6, Right);
            });
        });
        Again(fish, Place.At(-4, 18, -6).Of(Around(7.5f, 6.5f, 25)));
        Again(fish, Place.At(-4, 18, 1).Of(Around(7.5f, 6.5f, -10)));
        EndOnHigh();
    }
}
