namespace Sets;

/// <summary>Pelto likes it warm: an orange tree on a hill.</summary>
internal sealed class PeltoCourse() : FirstCourse(LightGreen, Orange, Yellow)
{
    protected override void BuildPlace()
    {
        Step("Raise a hill");
        Put("Brick 4 × 2", Green, 0, 1, 1);
        Put("Brick 4 × 2", Green, 0, 1, 3);
        Row("Slope 2 × 1", Green, 0, 1, 5, 2);

        Step("Plant an orange tree");
        Piece root = null!;
        var tree = Assemble("Orange tree", () =>
        {
            Step("Grow the trunk");
            root = Put("Round brick 1 × 1", Brown, 1, 4, 2);
            Put("Round brick 1 × 1", Brown, 1, 7, 2);
            Step("Grow the crown");
            Put("Plate 3 × 2", Green, 0, 10, 1);
            Put("Round brick 2 × 2", Green, 0, 11, 1);
            Put("Round brick 1 × 1", Orange, 2, 11, 2);
            Put("Round plate 1 × 1", Orange, 0.5f, 14, 1.5f);
        });
        Lift(tree, 2, root);

        Step("Plant the flowers");
        Put("Round plate 1 × 1", Orange, 3, 4, 4);
        Put("Round plate 1 × 1", Yellow, 3, 4, 1);
        Put("Round plate 1 × 1", Green, 0, 1, 7);
        Put("Round plate 1 × 1", Orange, 0, 2, 7);
        Put("Round plate 1 × 1", Green, 2, 1, 7);
        Put("Round plate 1 × 1", Yellow, 2, 2, 7);
    }
}
