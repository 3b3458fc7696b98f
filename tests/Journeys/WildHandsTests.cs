using System.Numerics;
using Engine;
using Engine.Devices;
using Engine.Input;
using Engine.Machine;
using Engine.Objects;
using Engine.Time;

namespace Journeys;

/// <summary>Taps, drags and types at random, as a small child might. The journey fails if any error is logged.</summary>
public sealed class WildHandsTests
{
    [Theory]
    [InlineData("tablet", 1)]
    [InlineData("phone", 2)]
    public void Random_input_causes_no_errors(string device, int seed)
    {
        using var journey = new Journey(DeviceModel.ByName(device));
        var random = new Random(seed);
        HandClock.Advance(3);
        journey.Toys.Pelto.SwitchOn();
        for (var i = 0; i < 500; i++)
        {
            switch (random.Next(12))
            {
                case 0: Hand.Drag(Anywhere(), Anywhere()); break;
                case 1: Hand.Strike((int)Key.Escape); break;
                case 2: Hand.Type("Mika"); break;
                case 3:
                    Hand.Press(Anywhere(), finger: 1);
                    Hand.Tap(Anywhere());
                    Hand.Release(Anywhere(), finger: 1);
                    break;
                case 4: Hand.Tap(Anywhere()); break;
                default: Hand.Tap(SomethingToTap()); break;
            }
            HandClock.Advance(random.NextDouble() * (random.Next(10) == 0 ? 3 : 0.3));
        }

        Vector2 Anywhere() => new(random.Next((int)Device.Pixels.X), random.Next((int)Device.Pixels.Y));

        Vector2 SomethingToTap()
        {
            var all = Scenes.FindAll<ITakesClicks>().ConvertAll(taker => ((Component)taker).Object)
                .FindAll(thing => !(Window.Beside.Exists() && thing.IsUnder(Window.Beside.Object)));
            return all.Count == 0 ? Anywhere() : Hand.Middle(all[random.Next(all.Count)].Rect);
        }
    }
}
