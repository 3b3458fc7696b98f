/*
 * Reads the command line and then takes one of several ways: it lists the pages, checks them,
 * draws one offscreen, or opens a window. The loop only gathers values, except that the list and
 * the usage text end the program at once. The exit code is 0 for success, 1 for faults found,
 * logged errors in an offscreen run or a window that fails, and 2 for wrong arguments or an
 * unknown page.
 */
using System.Globalization;
using Engine;
using Engine.Devices;
using Engine.Time;
using Foundation.Logging;
using Foundation.Logging.Appenders;
using Gallery;

const string usage = """
    ./gallery                       opens the pages in a window
    ./gallery --list                names them
    ./gallery NAME                  opens one
    ./gallery NAME --shot out.png   draws one without a window
    ./gallery NAME --files FOLDER   lets it write its own files there, if it has any
    ./gallery --check [NAME]        names texts that are hard to read, and buttons that are too small or show no press,
                                    on all pages, or on one in all its states
      --after SECONDS               of the page's own time
      --state NAME                  as after a press on that button of the page; several in their order
      --device tablet|phone
      --density 1|2
      --window                      the whole window, with the list of pages
    """;

string? name = null, shot = null, files = null;
double? after = null;
var states = new List<string>();
var (device, density, whole, checks) = (DeviceModel.Tablet, 1, false, false);
for (var i = 0; i < args.Length; i++)
{
    // Is empty after the last argument. An option that needs a value then fails its condition and
    // falls through to the usage text.
    var next = i + 1 < args.Length ? args[i + 1] : "";
    switch (args[i])
    {
        case "--list":
            foreach (var each in GalleryPage.All) Console.WriteLine($"{each.Name,-24} {each.Project,-20} {each.Title}");
            return 0;
        case "--shot" when next != "": (shot, i) = (next, i + 1); break;
        case "--files" when next != "": (files, i) = (next, i + 1); break;
        // Reads the number the same way under any system language, so 0.5 needs a point.
        case "--after" when double.TryParse(next, CultureInfo.InvariantCulture, out var seconds): (after, i) = (seconds, i + 1); break;
        case "--state" when next != "": (states, i) = ([.. states, next], i + 1); break;
        case "--device" when DeviceModel.ByName(next) is { } model: (device, i) = (model, i + 1); break;
        case "--density" when next is "1" or "2": (density, i) = (next[0] - '0', i + 1); break;
        case "--check": checks = true; break;
        case "--window": whole = true; break;
        // Catches unknown options as well as known ones with a missing or unfit value, such as
        // "--density 3". It must stand below the cases for the known options, which it would
        // otherwise take.
        case ['-', ..]:
            Console.Error.WriteLine(usage);
            return args[i] is "--help" or "-h" ? 0 : 2;
        default: name = args[i]; break;
    }
}

// No name means the first page, while an unknown name gives null and ends with code 2.
var page = name is null ? GalleryPage.All.FirstOrDefault() : GalleryPage.ByName(name);
if (page is null)
{
    Console.Error.WriteLine($"There is no page \"{name}\"; --list names them all.");
    return 2;
}

if (checks)
{
    var faults = 0;
    foreach (var each in name is null ? GalleryPage.All : [page])
    {
        // Checks always run at density 2, whatever was asked for on the command line.
        using var run = GalleryRun.Offscreen(device, 2); // nothing of the previous page may be measured
        var isForFingers = each.Project is not ("Desktop" or "DeviceSdk"); // the bench lies outside the device
        run.Shoot(each, after ?? each.BestAfter, name is null ? [] : states);
        // Lives as long as the page's run, so a fault that shows in several states is counted and
        // printed once.
        var found = new HashSet<string>();
        Measure("");
        // A single page is measured in all its states, one after the other.
        if (name is null || states.Count > 0) continue;
        // Skips states whose names have five characters with an underscore in the middle, such as
        // "en_US".
        foreach (var state in each.States.Where(static state => state.Name is not [_, _, '_', _, _]))
        {
            state.Show();
            HandClock.Advance(after ?? each.BestAfter);
            Measure($" after \"{state.Name}\"");
        }

        void Measure(string when)
        {
            // PressAnswers returns a finished list, so its presses are over before Legibility
            // looks at the texts.
            var forFingers = isForFingers ? TouchAreas.Find().Concat(PressAnswers.Find()) : [];
            foreach (var fault in Legibility.Find().Concat(forFingers))
            {
                if (!found.Add(fault)) continue;
                faults++;
                Console.WriteLine($"{each.Name}{when}: {fault}");
            }
        }
    }
    return faults == 0 ? 0 : 1;
}

var errors = 0;
// Added only after the checks have returned, so logged errors do not count there. They decide the
// exit code of an offscreen run, but not that of the window.
EngineLog.Reported += entry =>
{
    if (entry.Kind is LogKind.Error or LogKind.Exception) errors++;
    Console.Error.WriteLine(entry.Stack.Length > 0 ? entry.Stack : $"{entry.Kind}: {entry.Text}");
};

LogManager.AddAppender(new ConsoleLogAppender()); // tells, for example, that there is no such screen

if ((shot ?? files) is not null)
{
    using var run = GalleryRun.Offscreen(device, density);
    // The page is drawn even if only its files are wanted, because WriteFiles works on what the
    // page has built and loaded.
    var picture = whole ? run.ShootWindow(page, after ?? page.BestAfter, states) : run.Shoot(page, after ?? page.BestAfter, states);
    if (shot is not null) File.WriteAllBytes(shot, picture);
    if (files is not null) page.WriteFiles(Directory.CreateDirectory(files).FullName);
    return errors == 0 ? 0 : 1;
}

try
{
    using var run = GalleryRun.InWindow(device, density);
    run.Show(page);
    run.Play();
    return 0;
}
catch (InvalidOperationException error)
{
    Console.Error.WriteLine($"{error.Message}. Use --shot to draw a page without a window.");
    return 1;
}
