namespace Sets;

/// <summary>Varno likes it cool: an iceberg with a slide.</summary>
internal sealed class VarnoCourse() : FirstCourse(White, Azure, Red)
{
    protected override void BuildPlace()
    {
        Step("Let the water freeze");
        Put("Brick 4 × 2", Ice, 0, 1, 0);
        Put("Brick 4 × 2", Ice, 0, 1, 2);
        Row("Slope 2 × 1", White, 0, 1, 4, 2);

        Step("Pile up the ice");
        Put("Brick 2 × 2", White, 0, 4, 0);
        Put("Slope 2 × 1", Ice, 2, 4, 0, Right);
        Put("Slope 2 × 1", Ice, 0, 4, 2);
        Put("Slope 1 × 1", White, 2, 4, 2, Right);

        Step("Plant the flag");
        Put("Round brick 1 × 1", Grey, 0, 7, 0);
        Put("Round brick 1 × 1", Grey, 0, 10, 0);
        Put("Plate 2 × 1", Red, 0, 13, 0);
        Put("Round tile 1 × 1", Yellow, 0, 14, 0);
        Put("Tile 1 × 1", Red, 1, 14, 0);

        Step("Roll a snowman");
        Put("Round brick 2 × 2", White, 1, 1, 6);
        Put("Round plate 1 × 1", Red, 1.5f, 4, 6.5f);
        Put("Round brick 1 × 1", White, 1.5f, 5, 6.5f);
        Put("Round tile 1 × 1", Black, 1.5f, 8, 6.5f);
    }
}
