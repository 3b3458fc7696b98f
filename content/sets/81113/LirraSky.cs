namespace Sets;

/// <summary>Lirra in the sky: a tower of clouds with a star on it.</summary>
internal sealed class LirraSky() : FirstCourse(Azure, Lilac, Yellow, "Sky Course")
{
    protected override void BuildPlace()
    {
        Step("Blow a cloud");
        Put("Brick 4 × 2", White, 0, 1, 2);
        Put("Round brick 2 × 2", White, 1, 1, 0);
        Put("Round brick 2 × 2", White, 0, 1, 4);
        Put("Round brick 1 × 1", White, 2, 1, 4);

        Step("Blow another one");
        Put("Plate 4 × 2", ClearBlue, 0, 4, 2);
        Put("Round brick 2 × 2", White, 1, 5, 2);
        Put("Round plate 1 × 1", White, 0, 5, 3);
        Put("Round plate 1 × 1", White, 3, 5, 2);

        Step("Catch a star");
        Piece handle = null!;
        var star = Assemble("Star", () =>
        {
            Step("Take a post");
            handle = Put("Round brick 1 × 1", Lilac, 1.5f, 8, 2.5f);
            Step("Let it shine");
            Put("Plate 3 × 1", Yellow, 0.5f, 11, 2.5f);
            Put("Plate 3 × 1", Yellow, 1.5f, 12, 1.5f, Right);
            Put("Round tile 1 × 1", Glow, 1.5f, 13, 2.5f);
        });
        Lift(star, 2, handle);

        Step("Light the way");
        Put("Round plate 1 × 1", ClearYellow, 0, 1, 7);
        Put("Round plate 1 × 1", ClearYellow, 3, 1, 7);
        Put("Round plate 1 × 1", ClearYellow, 3, 1, 5);
    }
}
