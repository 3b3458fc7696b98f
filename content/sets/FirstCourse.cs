namespace Sets;

/// <summary>The course that comes with a figure: a gate to start at, a path, and beside it a place that suits the figure.</summary>
internal abstract class FirstCourse(int ground, int gate, int light, string name = "First Course",
    [System.Runtime.CompilerServices.CallerFilePath] string file = "") : BuildingSet(name, 8, 8, file)
{
    protected override void Build()
    {
        Step("Lay the ground");
        Put("Plate 8 × 8", ground, 0, 0, 0); // too large for a bag

        Bag = 1;
        Step("Draw the starting line");
        for (var x = 5; x < 7; x++)
            for (var z = 1; z < 3; z++) Put("Tile 1 × 1", (x + z) % 2 == 0 ? Black : White, x, 1, z);

        Step("Lay the way");
        Put("Tile 2 × 2", White, 5, 1, 3);
        Put("Tile 2 × 1", White, 5, 1, 5);

        Step("Put up the gate");
        Piece post = null!;
        var arch = Assemble("Gate", () =>
        {
            Step("Stack the posts");
            Put("Arch 4 × 1", gate, 4, 7, 0);
            Step("Set them below the arch");
            Turn(180, 0, 0);
            foreach (var x in (int[])[4, 7])
            {
                Put("Brick 1 × 1", light, x, 4, 0);
                post = Put("Brick 1 × 1", gate, x, 1, 0);
            }
            Step("Light the gate");
            TurnBack();
            Put("Round plate 1 × 1", Yellow, 4, 10, 0);
            Put("Tile 2 × 1", light, 5, 10, 0);
            Put("Round plate 1 × 1", Yellow, 7, 10, 0);
        });
        Lift(arch, 2.5f, post);

        Bag = 2;
        BuildPlace();

        Step("Put up the prize");
        Put("Round brick 2 × 2", Steel, 5, 1, 6);
        Put("Round plate 1 × 1", Rubber, 4, 1, 7);
        Put("Round plate 1 × 1", Rubber, 7, 1, 7);
        Print("coin", Put("Printed round tile 2 × 2", Gold, 5, 4, 6));
        EndOnHigh();
    }

    protected abstract void BuildPlace();
}
