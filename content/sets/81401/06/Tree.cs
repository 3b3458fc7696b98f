namespace Sets;

internal sealed class Tree() : BuildingSet("Tree", 6, 6)
{
    protected override void Build()
    {
        Bag = 1;
        Step("Lay the lawn");
        Put("Plate 6 × 6", LightGreen, 0, 0, 0);

        Step("Grow the trunk");
        Put("Brick 2 × 2", Brown, 2, 1, 2);
        Put("Brick 2 × 2", Brown, 2, 4, 2);

        Step("Pick some apples");
        Put("Plate 2 × 1", Brown, 4, 1, 5);
        Put("Round plate 1 × 1", Red, 4, 2, 5);
        Put("Round plate 1 × 1", Red, 5, 2, 5);
        Put("Round tile 1 × 1", Red, 0, 1, 5);
        Step("Grow the crown");
        Piece branches = null!;
        var crown = Assemble("Crown", () =>
        {
            Step("Spread the branches");
            branches = Put("Plate 6 × 6", DarkGreen, 0, 7, 0);
            Step("Hang apples below them");
            Turn(180, 0, 0);
            Put("Round plate 1 × 1", Red, 5, 6, 4);
            Put("Round plate 1 × 1", Red, 3, 6, 5);
            Put("Round plate 1 × 1", Red, 5, 6, 1);
            Put("Round plate 1 × 1", Red, 0, 6, 5);

            Step("Let it turn green");
            TurnBack();
            Put("Brick 4 × 2", Green, 0, 8, 1);
            Put("Brick 4 × 2", Green, 2, 8, 3);
            Put("Brick 2 × 2", Green, 4, 8, 1);
            Put("Brick 2 × 2", Green, 0, 8, 3);
            Put("Brick 4 × 1", Green, 1, 8, 5);
            Put("Brick 4 × 1", Green, 1, 8, 0);

            Step("Let it grow higher");
            Put("Plate 4 × 4", DarkGreen, 1, 11, 1);
            Put("Round tile 1 × 1", Red, 5, 11, 2);
            Put("Round tile 1 × 1", Red, 2, 11, 5);

            Step("Raise the crown");
            Put("Brick 2 × 2", Green, 1, 12, 1);
            Put("Brick 2 × 2", Green, 3, 12, 2);
            Put("Brick 2 × 1", Green, 1, 12, 3);

            Step("Finish the crown");
            Put("Round plate 1 × 1", Red, 4, 12, 4);
            Put("Round brick 2 × 2", LightGreen, 2, 15, 2);
        });
        Lift(crown, 2.5f, branches);
        EndOnHigh();
    }
}
