using System.Numerics;

namespace Sets;

/// <summary>A small dragon in the grass, with each kind of moment that instructions know. At the end the builder chooses what it
/// guards.</summary>
internal sealed class MeadowDragon() : BuildingSet("Meadow Dragon")
{
    private IReadOnlyList<Piece> dragon = [];

    public override IReadOnlyList<Piece> Shown => Instructions.First(made => made.Name == "Baby Dragon").Root.AllPieces;

    protected override void Plan()
    {
        var first = Instruct("Meadow Dragon", Build);
        dragon = AllPieces;
        Choose(first, "What does it guard?", Instruct("Baby Dragon", BuildBaby), Instruct("Treasure Chest", BuildChest),
            Instruct("Fire Flower", BuildFlower));
        Offer(Instruct("Duck or Boat", BuildVisitor));
    }

    protected override void Build()
    {
        Step("Lay the meadow");
        Put("Plate 8 × 8", LightGreen, 0, 0, 0); // too large for a bag

        Bag = 1;
        Step("Lay the belly");
        Put("Plate 3 × 1", Orange, 2, 1, 1, Right);
        Put("Plate 4 × 1", Yellow, 2, 1, 4, Right);
        var longPlate = Put("Plate 4 × 1", Yellow, 3, 1, 1, Right);
        var shortPlate = Put("Plate 3 × 1", Orange, 3, 1, 5, Right);

        Step("A short one lies beside a long one");
        Behave("rightVsWrong");
        Look("ExtraView", "Right", () => { });
        Look("ExtraView", "Wrong", () =>
        {
            Misplace([longPlate], Place.At(0, 0, 3));
            Misplace([shortPlate], Place.At(0, 0, -4));
        });

        Step("Put on the humps");
        Piece back = null!;
        var hump = Assemble("Hump", () =>
        {
            Step("Build a hump");
            back = Put("Round brick 2 × 2", Azure, 2, 2, 1);
            Put("Round plate 2 × 2", Blue, 2, 5, 1);
            Put("Slope 1 × 1", Orange, 2.5f, 6, 1.5f, Back);
        });
        Again(hump, 0, 2);
        Again(hump, 0, 4);
        Lift(hump, 2, back);

        Step("Add the tail and the neck");
        Put("Slope 1 × 1", Azure, 2, 1, 0, Back);
        Put("Slope 1 × 1", Azure, 3, 1, 0, Back);
        Put("Brick 2 × 1", Azure, 2, 2, 7);
        Put("Brick 2 × 1", Azure, 2, 5, 7);
        Put("Click base 2 × 2", Blue, 2, 8, 6);
        LookCloser(towards: 20, down: 35, distance: 12, window: new(0.26f, 0.52f), new Vector3(3, 2, 0.5f));

        Step("Compare the dragon with the picture");
        Look("RealSizeView", "Dragon", () => Turn(0, 90, 0));

        Bag = 2;
        Step("Let the head click into place");
        Turn(0, 0, 0);
        Behave("clickIntoPlace");
        Piece joint = null!;
        var head = Assemble("Head", () =>
        {
            Step("Begin the head");
            joint = Put("Click wheel 2 × 2", Blue, -1, 0, -1);
            var face = Put("Brick 2 × 2", Azure, -1, 1, -1);

            Step("Give it a face");
            Stick("81304_1", face, Front);

            Step("Put on the horns");
            Put("Tile 2 × 1", Azure, -1, 4, 0);
            Put("Round brick 1 × 1", Yellow, -1, 4, -1);
            Put("Round brick 1 × 1", Yellow, 0, 4, -1);
        }, Place.At(3, 9, 7, 40));
        Lift(head, 2, joint);

        Step("Let flowers grow");
        ShowFilm();
        Put("Round plate 1 × 1", Green, 7, 1, 0);
        Put("Round plate 1 × 1", Pink, 7, 2, 0);

        Step("One of them is still a bud");
        Put("Round plate 1 × 1", Green, 6, 1, 2);
        Put("Round tile 1 × 1", Pink, 6, 2, 2);

        Step("Where does it look?");
        Behave("basicCustomization");
        Look("ExtraView", "To the flowers", () => Misplace(head, Around(3, 7, -80)));
        Look("ExtraView", "Back", () => Misplace(head, Around(3, 7, 120)));

        Step("It looks around");
        ShowTurn("BarrelArrow", new(3, 11, 7), radius: 1.8f, degrees: 90, from: 100, bothWays: true);
        EndOnHigh();
    }

    private void BuildBaby()
    {
        Guard("Baby Dragon", "Let a baby dragon hatch", () =>
        {
            Put("Round plate 2 × 2", Brown, 5, 1, 4);
            Twist(5.5f, 4.5f, 40, PutBaby);
        });

        void PutBaby()
        {
            Put("Round brick 2 × 2", Cream, 5, 2, 4);
            Put("Click wheel 2 × 2", Cream, 5, 5, 4);
            var face = Put("Brick 2 × 2", Azure, 5, 6, 4);
            Stick("81304_1", face, Front);
            Put("Round plate 1 × 1", Yellow, 5, 9, 4);
            Put("Round plate 1 × 1", Yellow, 6, 9, 4);
        }
    }

    private void BuildChest()
    {
        Guard("Treasure Chest", "Fill the chest", () =>
        {
            Put("Brick 2 × 2", Brown, 5, 1, 4);
            Put("Round plate 1 × 1", Gold, 5, 4, 5);
            Put("Round tile 1 × 1", Gold, 6, 4, 5);
            Put("Plate 2 × 1", Brown, 5, 4, 4);
            Put("Slope 2 × 1", Brown, 5, 5, 4, Back);
        });
    }

    private void BuildFlower()
    {
        Guard("Fire Flower", "Let the flower bloom", () =>
        {
            Put("Round plate 2 × 2", Green, 5, 1, 4);
            Put("Round brick 1 × 1", Green, 5.5f, 2, 4.5f);
            Put("Round plate 2 × 2", Red, 5, 5, 4);
            Put("Round plate 1 × 1", Yellow, 5.5f, 6, 4.5f);
        });
    }

    /// <summary>The same five bricks are a duck, or a boat.</summary>
    private void BuildVisitor()
    {
        Bag = Instructions.Count + 1;
        Step("Swap_Config_Duck_Start");
        var body = Put("Brick 4 × 2", Yellow, 2, 0, 3);

        Step("Put on the beak and the head");
        var flat = Put("Plate 3 × 2", Orange, 4, 3, 3);
        var head = Put("Brick 2 × 2", Yellow, 4, 4, 3);

        Step("Swap_Config_Duck_End");
        Piece[] slopes = [Put("Slope 1 × 1", Yellow, 2, 3, 3, Left), Put("Slope 1 × 1", Yellow, 2, 3, 4, Left)];
        Look("ExtraView", "The duck in pieces", () =>
        {
            PutElsewhere(flat, 4, 5, 3);
            PutElsewhere(head, 4, 8, 3);
            for (var i = 0; i < 2; i++) PutElsewhere(slopes[i], 1, 6, 3 + i, Left);
        });

        Step("Swap_Config_Boat_Start");
        Remove([flat, head, .. slopes]);

        Step("Put on the deck and the cabin");
        Remove(slopes);
        LoadBoat(0);

        Step("Swap_Config_Boat_End");
        LoadBoat(0);
        PutBow(0);
        Look("ExtraView", "The boat in pieces", () =>
        {
            LoadBoat(2);
            PutBow(2);
        });

        void LoadBoat(float apart)
        {
            PutElsewhere(flat, 2, 3 + apart, 3);
            PutElsewhere(head, 2, 4 + 2 * apart, 3);
        }

        void PutBow(float apart)
        {
            for (var i = 0; i < 2; i++) PutElsewhere(slopes[i], 5 + apart, 3 + apart, 3 + i, Right);
        }
    }

    private void Guard(string title, string step, Action build)
    {
        Bag = 0;
        Step($"{title}: take the dragon");
        Take(dragon);
        Bag = Instructions.Count + 1;
        Step(step);
        build();
        Step($"{title}: it is well guarded");
        Look("StartImageView", title, () => { });
        EndOnHigh();
    }
}
