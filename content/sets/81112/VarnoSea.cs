namespace Sets;

/// <summary>Varno under the sea: corals, and a chest that somebody has lost.</summary>
internal sealed class VarnoSea() : FirstCourse(Sand, Azure, Red, "Sea Course")
{
    protected override void BuildPlace()
    {
        Step("Find the chest");
        Piece box = null!;
        var chest = Assemble("Chest", () =>
        {
            Step("Close the box");
            box = Put("Brick 2 × 2", Brown, 0, 1, 1);
            Step("Fill it");
            Put("Plate 2 × 2", Copper, 0, 4, 1);
            Put("Round plate 1 × 1", Gold, 0, 5, 1);
            Put("Round plate 1 × 1", Gold, 1, 5, 1);
            Put("Round tile 1 × 1", Gold, 0, 5, 2);
            Put("Round tile 1 × 1", Red, 1, 5, 2);
        });
        Lift(chest, 2, box);

        Step("Let the corals grow");
        Put("Round brick 1 × 1", Pink, 3, 1, 1);
        Put("Round brick 1 × 1", Pink, 3, 4, 1);
        Put("Round plate 1 × 1", Red, 3, 7, 1);
        Put("Round brick 2 × 2", Orange, 0, 1, 4);
        Put("Round brick 1 × 1", Orange, 0.5f, 4, 4.5f);
        Put("Round plate 1 × 1", Yellow, 0.5f, 7, 4.5f);

        Step("Plant the weeds");
        Put("Round brick 1 × 1", Green, 3, 1, 5);
        Put("Round brick 1 × 1", LightGreen, 3, 4, 5);
        Put("Round plate 1 × 1", Green, 3, 7, 5);
        Put("Round plate 1 × 1", Green, 2, 1, 7);
        Put("Round plate 1 × 1", Green, 0, 1, 7);
        Put("Round plate 1 × 1", LightGreen, 0, 2, 7);
    }
}
