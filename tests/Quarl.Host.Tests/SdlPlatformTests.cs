/*
 * Tests SdlPlatform, and the Engine on top of it, with real SDL: windows on a virtual X screen,
 * sound through SDL's dummy and disk drivers or a sound server of the test's own. Drivers sets
 * SDL's hints and has to exist before the platform, which reads them when it starts. Because using
 * declarations end in reverse order, the platform closes first, then the hints are reset, then the
 * screen or server goes. Input is sent from outside through VirtualScreen and comes back as
 * PlatformEvents in a shared list, which WaitUntil fills while it waits for a condition. Times are
 * real, so the limits leave room for a busy machine.
 */
using System.Diagnostics;
using System.Numerics;
using System.Runtime.InteropServices;
using Quarl.Host.Platform;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Quarl.Host.Tests;

/// <summary>SDL serves one test at a time: whoever opens a real window belongs to this collection.</summary>
[Collection("Window")]
public class SdlPlatformTests
{
    /// <summary>
    /// Holds what was collected since the test began or last cleared it. xUnit makes a new instance
    /// for each test, so none sees the events of another.
    /// </summary>
    private readonly List<PlatformEvent> events = [];

    [Fact]
    public void A_real_window_opens_draws_takes_input_plays_and_closes()
    {
        using var screen = new VirtualScreen();
        // Needs a name only to live until the end of the test; its Dispose resets the hints.
        using var _ = new Drivers(video: "x11", sound: "dummy");
        var (x, y) = (VirtualScreen.Width / 2, VirtualScreen.Height / 2);

        using (var platform = new SdlPlatform("Test", new(400, 300)))
        {
            Assert.Equal(platform.Graphics is null, platform.Device.Graphics == "");
            var played = 0;
            // May run on a thread of the sound device, so the test reads the sum with
            // Volatile.Read.
            platform.Sound.Start(buffer => played += buffer.Length);
            platform.Present(canvas => canvas.Clear(SKColors.Teal));
            // Looks at the screen itself and not at the platform's picture, so the colour must
            // have got through to the X server.
            WaitUntil(platform, () => screen.ColorAt(x, y) == SKColors.Teal);

            screen.MoveMouse(x, y);
            screen.ClickUnderWindowManager();
            WaitUntil(platform, () => Happened(PlatformEventKind.PointerUp));
            // Collects for another 0.1 seconds, so that a press reported twice would be here by
            // now and Single would fail.
            platform.CollectEvents(events, platform.Now + 0.1);
            var press = events.Single(e => e.Kind == PlatformEventKind.PointerDown);
            Assert.Equal(-1, press.Pointer);
            // The middle of the screen is the middle of the window of 400 x 300, so the press lies
            // at (200, 150) in window coordinates.
            Assert.Equal(200, press.Position.X, 1f);
            Assert.Equal(150, press.Position.Y, 1f);

            // A press that comes in during a slow frame has its own time, not that of the frame's end.
            events.Clear();
            var pressed = platform.Now;
            screen.Type('q');
            var released = platform.Now;
            // Stands for the slow frame. A key stamped only when it is collected would be about
            // 0.3 seconds late, beyond the 0.2 allowed below. With a release at 10.0, such a stamp
            // would be 10.3 and the limit is 10.2.
            Thread.Sleep(300);
            WaitUntil(platform, () => Happened(PlatformEventKind.KeyUp));
            var key = events.Single(e => e.Kind == PlatformEventKind.KeyDown);
            Assert.Equal(Key.Q, key.Key);
            Assert.InRange(key.Time, pressed - 0.01, released + 0.2);

            // The mouse's arrow would lie beside what people answer by keys.
            Assert.False(SDL_CursorVisible());
            // One pixel is enough to bring the arrow back.
            screen.MoveMouse(x + 1, y);
            WaitUntil(platform, () => SDL_CursorVisible());

            // From here on a key has to give its text as well as its key events.
            platform.EditText(new(0, 0, 100, 20));
            screen.Type('w');
            WaitUntil(platform, () => events.Exists(e => e.Text == "w"));

            WaitUntil(platform, () => Volatile.Read(ref played) >= 4410);
            screen.CloseWindow();
            WaitUntil(platform, () => Happened(PlatformEventKind.Quit));
        }

        // The window is gone and the bare screen shows again. This comes after the inner using
        // block, because the platform must be closed by then.
        Assert.Equal(SKColors.Black, screen.ColorAt(x, y));
    }

    /// <summary>A notification, say, takes the keyboard for a while.</summary>
    [Fact]
    public void Whoever_comes_back_from_another_window_clicks_once_and_presses_no_key_that_they_held_before()
    {
        using var screen = new VirtualScreen();
        using var _ = new Drivers(video: "x11", sound: "dummy");
        using var platform = new SdlPlatform("Test", new(400, 300));
        platform.Present(canvas => canvas.Clear(SKColors.Teal));
        screen.MoveMouse(VirtualScreen.Width / 2, VirtualScreen.Height / 2);
        var window = screen.Window;
        screen.GiveKeyboard(window);
        WaitUntil(platform, () => Happened(PlatformEventKind.FocusGained));
        Leave();
        // Brings the window back and presses in it with the same click. That click has to count,
        // but only once.
        screen.ClickUnderWindowManager();
        WaitUntil(platform, () => Happened(PlatformEventKind.PointerUp));
        platform.CollectEvents(events, platform.Now + 0.1);
        Assert.Single(events, e => e.Kind == PlatformEventKind.PointerDown);

        // Pressed while the window has the keyboard and held while it loses it. Leave then clears
        // the press from the list.
        screen.Hold('q', true);
        Leave();
        screen.GiveKeyboard(window);
        WaitUntil(platform, () => Happened(PlatformEventKind.FocusGained));
        // By then it has repeated itself many times.
        for (var end = platform.Now + 1.5; platform.Now < end;) platform.CollectEvents(events, end);
        // Letting go of a key whose press was dropped must not be reported either. Otherwise the
        // wait below would end at the release of W, with the second Q perhaps still to come.
        screen.Hold('q', false);
        screen.Type('w');
        screen.Type('q');
        WaitUntil(platform, () => events.Count(e => e.Kind == PlatformEventKind.KeyUp) == 2);
        // Q stands here once, for the fresh press; neither the held key nor its repeats count.
        Assert.Equal([Key.W, Key.Q], events.Where(e => e.Kind == PlatformEventKind.KeyDown).Select(e => e.Key));

        void Leave()
        {
            // Cleared before, so that an older FocusLost can't end the wait too early, and again
            // afterwards, so that the test sees only what follows the loss.
            events.Clear();
            screen.GiveKeyboard(null);
            WaitUntil(platform, () => Happened(PlatformEventKind.FocusLost));
            events.Clear();
        }
    }

    /// <summary>On a locked device this is how the administrator gets to a participant's battery.</summary>
    [Fact]
    public void Alt_and_F4_close_the_window_also_where_no_window_manager_does_it()
    {
        const char alt = '\uFFE9', f4 = '\uFFC1'; // as X calls them
        using var screen = new VirtualScreen();
        using var _ = new Drivers(video: "x11", sound: "dummy");
        using var platform = new SdlPlatform("Test", new(400, 300));
        platform.Present(canvas => canvas.Clear(SKColors.Teal));
        screen.MoveMouse(VirtualScreen.Width / 2, VirtualScreen.Height / 2);
        screen.GiveKeyboard(screen.Window);
        WaitUntil(platform, () => Happened(PlatformEventKind.FocusGained));
        // F4 alone is an ordinary key. It shows that Alt makes the difference.
        screen.Type(f4);
        WaitUntil(platform, () => Happened(PlatformEventKind.KeyUp));
        screen.Hold(alt, true);
        screen.Type(f4);
        screen.Hold(alt, false);
        WaitUntil(platform, () => Happened(PlatformEventKind.Quit));
        // The second F4 is missing on purpose: the platform turns it into Quit and reports no key
        // press for it.
        Assert.Equal([Key.F4, Key.LeftAlt], events.Where(e => e.Kind == PlatformEventKind.KeyDown).Select(e => e.Key));
    }

    [Fact]
    public void A_window_fills_the_screen_also_where_no_window_manager_sees_to_it()
    {
        using var screen = new VirtualScreen();
        using var _ = new Drivers(video: "x11", sound: "dummy");
        using var platform = new SdlPlatform("Test", new(400, 300));
        platform.Present(canvas => canvas.Clear(SKColors.Teal));
        platform.FullScreen = true;
        WaitUntil(platform, () => platform.PixelSize == new SKSizeI(VirtualScreen.Width, VirtualScreen.Height));
        // The X server is asked too: the window itself must begin at the upper left corner and
        // cover the screen, not just claim that size.
        Assert.Equal(SKRectI.Create(VirtualScreen.Width, VirtualScreen.Height), screen.GetPlace(screen.Window));
    }

    /// <summary>The library of X would end the program.</summary>
    [Fact]
    public void Where_OpenGL_has_no_driver_the_processor_draws()
    {
        const string place = "LIBGL_DRIVERS_PATH";
        using var screen = new VirtualScreen();
        using var _ = new Drivers(video: "x11", sound: "dummy");
        // Set in the native environment, because on Unix a variable set through .NET's Environment
        // class doesn't reach native libraries.
        NativeEnvironment.Set(place, "/nowhere");
        try
        {
            using var platform = new SdlPlatform("Test", new(400, 300));
            Assert.Null(platform.Graphics);
        }
        finally
        {
            // The environment belongs to the whole process, so later tests would lose OpenGL as
            // well. By now the platform is closed, since its scope is the try block.
            NativeEnvironment.Set(place, null);
        }
    }

    /// <summary>Software OpenGL crashes, and the app with it, when it is asked for pixels that the window has lost.</summary>
    [Fact]
    public void A_window_may_become_smaller_while_a_picture_for_its_old_size_is_drawn()
    {
        using var screen = new VirtualScreen();
        using var _ = new Drivers(video: "x11", sound: "dummy");
        using var platform = new SdlPlatform("Test", new(800, 600));
        platform.Present(canvas => canvas.Clear(SKColors.Teal));
        screen.MoveMouse(VirtualScreen.Width / 2, VirtualScreen.Height / 2);
        // The window shrinks from 800 x 600 to 600 x 400 inside the callback, when the size of the
        // picture is already settled but it hasn't been shown yet.
        platform.Present(canvas =>
        {
            canvas.Clear(SKColors.Teal);
            screen.ResizeWindow(600, 400);
        });
        // Getting here at all is half of the test; the platform must also learn of the new size.
        WaitUntil(platform, () => platform.PixelSize == new SKSizeI(600, 400));
    }

    /// <summary>Nobody draws a calm page again, so what the system has lost of it must be noticed.</summary>
    [Fact]
    public void A_calm_page_is_whole_whatever_happens_to_its_window_and_then_draws_nothing()
    {
        using var screen = new VirtualScreen();
        using var _ = new Drivers(video: "x11", sound: "dummy");
        var platform = new SdlPlatform("Test", new(400, 300));
        using var engine = new Engine(platform, new() { DataFolder = Path.GetTempPath() });
        engine.Scenes.Register("Calm", root =>
        {
            // Two opposite quarters in different colours, anchored to the window. A picture that
            // is shifted, stretched or left over from another size therefore differs from the
            // right one.
            root.Add("Left").Anchor(new(0, 0), new(0.5f, 0.5f), default, default).Add(new Box { Tint = Color.Rgb(0xFF0000) });
            root.Add("Right").Anchor(new(0.5f, 0.5f), new(1, 1), default, default).Add(new Box { Tint = Color.Rgb(0x0000FF) });
        });
        engine.Scenes.Load("Calm");
        screen.MoveMouse(VirtualScreen.Width / 2, VirtualScreen.Height / 2);
        RunUntilWhole("opened");
        var window = screen.Window;

        screen.ResizeWindow(600, 500);
        RunUntilWhole("made larger");
        screen.ResizeWindow(320, 240);
        RunUntilWhole("made smaller");

        var cover = screen.Cover(window);
        // Frames go by while the window is covered, so that uncovering it finds the page calm.
        Run(10);
        screen.Hide(cover);
        RunUntilWhole("uncovered");

        screen.Hide(window);
        Run(10);
        screen.Show(window);
        RunUntilWhole("put back");

        Run(30);
        // After 30 frames to settle, 30 more must not show another picture. Without this, drawing
        // all the time would pass the checks above.
        var last = platform.PictureShown;
        Run(30);
        Assert.Equal(last, platform.PictureShown);

        void Run(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                // Handles events until 10 ms from now and then steps by the same 10 ms, so that
                // the engine's time roughly keeps up with real time.
                engine.HandleEvents(platform.Now + 0.01);
                engine.StepFrame(0.01);
            }
        }

        // Steps at least once before looking, then until screen and picture agree. After 20
        // seconds it fails and says what had been done to the window.
        void RunUntilWhole(string what)
        {
            var end = platform.Now + 20;
            do
            {
                Assert.True(platform.Now < end, $"A window that was {what} isn't whole.");
                Run(1);
            }
            while (!IsWhole());
        }

        bool IsWhole()
        {
            const int step = 20;
            // What the engine would draw now serves as the measure for what the screen shows.
            using var drawn = engine.TakePicture();
            using var pixels = drawn.PeekPixels();
            var place = screen.GetPlace(screen.Window);
            // While a new size is under way the two differ. That means not yet, and is no failure.
            if (place.Size != pixels.Info.Size) return false;
            // Compares a grid of points 20 pixels apart, beginning 10 pixels from the edge: 20 x
            // 15 = 300 points for a window of 400 x 300.
            for (var y = step / 2; y < place.Height; y += step)
            {
                for (var x = step / 2; x < place.Width; x += step)
                {
                    if (screen.ColorAt(place.Left + x, place.Top + y) != pixels.GetPixelColor(x, y)) return false;
                }
            }
            return true;
        }
    }

    [Fact]
    public void An_engine_in_a_window_handles_a_press_when_it_comes_in_and_not_at_the_next_frame()
    {
        using var screen = new VirtualScreen();
        using var _ = new Drivers(video: "x11", sound: "dummy");
        // Two frames a second make the difference plain: a press that waited for its frame would
        // often take hundreds of milliseconds.
        using var engine = new Engine(new SdlPlatform("Test", new(400, 300)), new() { DataFolder = Path.GetTempPath() }) { TargetFrameRate = 2 };
        // Resets itself with each wait that succeeds, so one press can't answer for the next.
        using var handled = new AutoResetEvent(false);
        engine.Scenes.Register("Answers", root =>
        {
            var button = root.Button("Answer", () => handled.Set());
            button.Node.Fill();
            button.ActsOnPress = true;
        });
        var loading = engine.Scenes.Load("Answers");

        FrameClock? clockOfSoundThread = null;
        // The callback notes which clock the thread that makes the sound sees; it has to be the
        // engine's.
        engine.Sound.Play(_ => clockOfSoundThread = Time.Clock);

        var delays = new List<double>();
        // Needs a thread of its own, because Run keeps this one until the window is closed.
        var hand = new Thread(() =>
        {
            screen.MoveMouse(VirtualScreen.Width / 2, VirtualScreen.Height / 2);
            // Only the engine's loop can finish the loading, so waiting for it is possible here
            // but would block for good before Run.
            loading.Wait();
            for (var i = 0; i < 21; i++)
            {
                Thread.Sleep(17);
                var sent = Stopwatch.GetTimestamp();
                screen.Click();
                // A lost press adds nothing and makes the count below fall short, instead of
                // holding up the test.
                if (handled.WaitOne(20_000)) delays.Add(Stopwatch.GetElapsedTime(sent).TotalMilliseconds);
            }

            // Ends Run, and with it the test. Without it the loop would go on.
            screen.CloseWindow();
        });
        hand.Start();
        engine.Run();
        // After this the list belongs to this thread alone.
        hand.Join();

        Assert.Same(engine.Clock, clockOfSoundThread);
        // Frames are 500 ms apart, and the machine may be busy with other things.
        Assert.Equal(21, delays.Count);
        // The median: of 21 sorted delays, ten lie on either side. So up to ten slow presses do no
        // harm, but frames that hold presses back would push it over 125 ms.
        Assert.InRange(delays.Order().ElementAt(10), 0, 125);
    }

    [Fact]
    public void Sound_reaches_the_device_as_it_was_made()
    {
        var file = Path.GetTempFileName();
        using var _ = new Drivers(video: "offscreen", sound: "disk");
        // The disk driver writes the samples to this file, where they can be compared bit by bit.
        SDL_SetHint(SDL_HINT_AUDIO_DISK_OUTPUT_FILE, file);
        // Enough room from the start, so that the callback seldom has to wait for the list to
        // grow.
        var made = new List<float>(500_000);
        var random = new Random(1);

        using (var platform = new SdlPlatform("Test"))
        {
            // Louder than full scale as well: whoever made it must hear of it, not a limiter.
            platform.Sound.Start(buffer =>
            {
                // Gives values from -1.5 up to 1.5: a random 0.9 becomes 1.2, which a limiter
                // would cut.
                for (var i = 0; i < buffer.Length; i++) buffer[i] = 3 * random.NextSingle() - 1.5f;
                made.AddRange(buffer);
            });
            platform.Present(canvas => canvas.Clear(SKColors.Teal));
            WaitUntil(platform, () => new FileInfo(file).Length > 100_000);
            platform.Sound.Stop();
        }

        // Silence comes before the first sound and after the last.
        var heard = MemoryMarshal.Cast<byte, float>(File.ReadAllBytes(file)).Trim(0f).ToArray();
        File.Delete(file);
        // Guards the comparison below, which an empty file would pass.
        Assert.True(heard.Length > 10_000);
        // What was made last may not have reached the file before the end, so only as much as was
        // heard is compared. It must match exactly, without any change of volume.
        Assert.Equal(made.Take(heard.Length), heard);
    }

    [Fact]
    public void A_microphone_gives_what_it_hears_on_any_number_of_channels()
    {
        var file = Path.GetTempFileName();
        // The same value throughout, so mixing channels and changing the rate must leave it at
        // 0.25, however many channels the device has.
        File.WriteAllBytes(file, MemoryMarshal.AsBytes<float>([.. Enumerable.Repeat(0.25f, 1_000_000)]).ToArray());
        using var _ = new Drivers(video: "offscreen", sound: "disk");
        SDL_SetHint(SDL_HINT_AUDIO_DISK_INPUT_FILE, file);
        SDL_SetHint(SDL_HINT_AUDIO_DISK_OUTPUT_FILE, "/dev/null"u8);
        using var platform = new SdlPlatform("Test");

        using var microphone = platform.Sound.OpenMicrophone(platform.Sound.Microphones[0], channels: 1, sampleRate: 22050)!;
        var heard = new float[4410];
        var count = 0;
        // Each read fills the part that is still empty, until 4410 samples, or 0.2 seconds, are
        // there.
        WaitUntil(platform, () => (count += microphone.Read(heard.AsSpan(count))) == heard.Length);

        File.Delete(file);
        Assert.Equal(0.25f, heard[^1], 0.001f);
        // An unknown name gives null and not some other microphone.
        Assert.Null(platform.Sound.OpenMicrophone("No such microphone", 1, 22050));
    }

    /// <summary>As with a call program. The server then hands over many small pieces, and all of them have to be taken.</summary>
    [Fact]
    public void A_microphone_keeps_up_while_another_program_listens_and_comes_back_after_it_was_pulled_out()
    {
        using var server = new SoundServer();
        var plug = server.PlugIn("microphone");
        // Returns a function that tells how many seconds the other listener has heard so far. It
        // is the yardstick for whether the server itself kept up.
        var heardElsewhere = server.ListenElsewhere("microphone");
        using var _ = new Drivers(video: "offscreen", sound: "pulseaudio");
        using var platform = new SdlPlatform("Test");

        var heard = new float[ISoundDevice.SampleRate];
        var (looked, longestPause) = (0.0, 0.0);
        // Reads for the given time and returns how many seconds of sound came in. Each read
        // overwrites the buffer, since only the number of samples matters here. It also notes the
        // longest pause between two reads.
        double Count(IMicrophone microphone, double seconds)
        {
            var (count, end) = (0, platform.Now + seconds);
            WaitUntil(platform, () =>
            {
                var now = platform.Now;
                (looked, longestPause) = (now, Math.Max(longestPause, now - looked));
                count += microphone.Read(heard);
                return now >= end;
            });
            return (double)count / ISoundDevice.SampleRate;
        }

        using var microphone = platform.Sound.OpenMicrophone(null, channels: 1, ISoundDevice.SampleRate)!;
        WaitUntil(platform, () => microphone.Read(heard) > 0);
        double here, elsewhere;
        // Measures again only if the result is off and there is an excuse: this test paused for
        // over 0.1 seconds, or the other listener was off too. Hearing 3.5 of 4 seconds without an
        // excuse ends the loop and fails below.
        do
        {
            (looked, longestPause) = (platform.Now, 0);
            // Takes away what piled up earlier, which would otherwise count as part of the four
            // seconds.
            Count(microphone, 0.5);
            var before = heardElsewhere();
            here = Count(microphone, 4);
            elsewhere = heardElsewhere() - before;
        }
        // While the test or the server stands still, nobody can keep up.
        while (Math.Abs(here - 4) > 0.2 && (longestPause > 0.1 || Math.Abs(elsewhere - 4) > 0.1));
        Assert.Equal(4, here, tolerance: 0.2);
        // Nothing has happened to the device, so there is nothing to renew.
        Assert.False(microphone.Renew());

        server.PullOut(plug);
        WaitUntil(platform, () => platform.Sound.Microphones.Count == 0);
        Assert.Null(platform.Sound.OpenMicrophone(null, channels: 1, ISoundDevice.SampleRate));
        // True although no microphone is left to turn to. Reading stays allowed and gives nothing.
        Assert.True(microphone.Renew());
        Assert.Equal(0, Count(microphone, 0.2));

        server.PlugIn("microphone");
        // The object opened at the start works again with the new device, so its owner needn't
        // open another.
        WaitUntil(platform, () => microphone.Renew());
        WaitUntil(platform, () => microphone.Read(heard) > 0);
        Assert.Contains(heard, sample => sample > 0.1f);
    }

    /// <summary>As wireless headsets do, whose server answers nobody meanwhile.</summary>
    [Fact]
    public void A_microphone_may_take_more_than_a_second_to_open()
    {
        using var server = new SoundServer();
        server.PlugIn("microphone");
        using var _ = new Drivers(video: "offscreen", sound: "pulseaudio");
        using var platform = new SdlPlatform("Test");
        // The list has to be there before the server hangs, so that only the opening is delayed.
        WaitUntil(platform, () => platform.Sound.Microphones.Count == 1);

        server.Hang(seconds: 1.5);
        using var microphone = platform.Sound.OpenMicrophone(null, channels: 1, ISoundDevice.SampleRate);

        Assert.NotNull(microphone);
        WaitUntil(platform, () => microphone.Read(new float[100]) > 0);
    }

    /// <summary>In milliseconds.</summary>
    [Theory]
    [InlineData(100, 101, 101)]
    [InlineData(100, 115, 115)]
    [InlineData(100, 130, 100)]
    [InlineData(100, 99, 99)]
    public void A_press_on_Windows_has_the_better_of_two_times(ulong stamp, ulong heard, ulong time) =>
        Assert.Equal(time * 1_000_000, WindowsInput.Correct(stamp * 1_000_000, heard * 1_000_000));

    /// <summary>It gets what it needs at the last moment, and whoever makes the sound may be late all the same.</summary>
    [Fact]
    public unsafe void A_device_without_a_reserve_finds_one_in_its_stream()
    {
        const int Samples = 2000, AtOnce = 441;
        var spec = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 1, freq = ISoundDevice.SampleRate };
        // The same format on both sides, so the stream passes samples on unchanged.
        var stream = SDL_CreateAudioStream(&spec, &spec);
        var made = 0;
        using (new SoundReserve(stream, Samples, missing =>
        {
            // Numbers the samples: sample 441 has the value 441, whichever call made it. These
            // numbers are small enough for a float to hold exactly.
            float[] sound = [.. Enumerable.Range(made, missing)];
            made += missing;
            fixed (float* data = sound) SDL_PutAudioStreamData(stream, (nint)data, sound.Length * sizeof(float));
        }))
        {
            var heard = new float[AtOnce];
            for (var request = 0; request < 20; request++)
            {
                // The reserve must fill up again after each request: 2000 samples, or 8000 bytes.
                Assert.True(SpinWait.SpinUntil(() => SDL_GetAudioStreamQueued(stream) == Samples * sizeof(float), TimeSpan.FromSeconds(20)));
                fixed (float* data = heard) SDL_GetAudioStreamData(stream, (nint)data, AtOnce * sizeof(float));
                // Request 3 has to begin with 1323. A larger number means lost samples, a smaller
                // one repeated ones.
                Assert.Equal(request * AtOnce, heard[0]);
            }
        }
        // Only after the reserve is disposed, since its callback puts data into this stream.
        SDL_DestroyAudioStream(stream);
    }

    /// <summary>Else the onsets of all sounds are wrong by what was forgotten, or counted twice.</summary>
    /// <param name="own">Frames that the device takes at once, while it plays as many.</param>
    /// <param name="ahead">Frames that are heard before those that it asks for.</param>
    [Theory]
    [InlineData(441, 441 + 2048)]
    [InlineData(2048, 2048)]
    public void A_sound_is_heard_after_all_that_lies_before_it(int own, int ahead)
    {
        using var _ = new Drivers(video: "offscreen", sound: "disk");
        SDL_SetHint(SDL_HINT_AUDIO_DISK_OUTPUT_FILE, "/dev/null"u8);
        // Must be set before the platform opens its device, and is reset right afterwards so that
        // later tests get the usual size.
        SDL_SetHintWithPriority(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, $"{own}", SDL_HintPriority.SDL_HINT_OVERRIDE);
        using var platform = new SdlPlatform("Test");
        SDL_ResetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES);
        // Delay is in seconds; times the sample rate it gives frames. With 441 frames of its own
        // the device is 441 + 2048 = 2489 frames behind.
        Assert.Equal(ahead, platform.Sound.Delay * ISoundDevice.SampleRate, tolerance: 0.5);
    }

    /// <summary>The server counts each kind of device from 0, so headphones may have the number of a microphone.</summary>
    [Fact]
    public void Whoever_pulls_out_headphones_keeps_the_microphone()
    {
        using var server = new SoundServer();
        server.PlugIn("microphone");
        using var _ = new Drivers(video: "offscreen", sound: "pulseaudio");
        using var platform = new SdlPlatform("Test");
        WaitUntil(platform, () => platform.Sound.Microphones.Count == 1);
        // Several rounds give the headphones several chances to have the microphone's number.
        for (var i = 0; i < 4; i++)
        {
            server.PullOut(server.PlugInHeadphones());
            // Half a second in which a mistaken removal would arrive and show.
            var end = platform.Now + 0.5;
            WaitUntil(platform, () => platform.Now >= end);
            Assert.Single(platform.Sound.Microphones);
        }
    }

    /// <summary>
    /// Devices of 16 bits are silent below their first step, but for a noise that we add. And what a sound server converts to another rate has
    /// low tones that nobody made.
    /// </summary>
    [Fact]
    public void Soft_tones_and_high_ones_are_heard_as_they_were_made_also_with_new_headphones()
    {
        // Soft is a quarter of the smallest step of 16 bits, so without added noise such a device
        // would play nothing of it.
        const double Soft = 0.25 / 32768, Loud = 0.5;
        const int Parts = 10; // of each second
        using var server = new SoundServer();
        server.ChangeHeadphones("old", "s16le", 44100);
        using var _ = new Drivers(video: "offscreen", sound: "pulseaudio");
        using var platform = new SdlPlatform("Test");
        // The test switches the tones on and off through the first; the second counts on only
        // while they sound, so they continue where they stopped.
        var (sounds, frame) = (false, 0);
        platform.Sound.Start(buffer =>
        {
            for (var i = 0; i < buffer.Length && sounds; i += 2, frame++)
            {
                // The left ear gets the soft tone of 1000 Hz, the right one the loud tone of 16000
                // Hz. Kept apart, neither can hide faults in the other.
                buffer[i] = (float)(Soft * Math.Sin(2 * Math.PI * 1000 * frame / ISoundDevice.SampleRate));
                buffer[i + 1] = (float)(Loud * Math.Sin(2 * Math.PI * 16000 * frame / ISoundDevice.SampleRate));
            }
        });
        HearAll("old", 44100, hisses: true);
        server.ChangeHeadphones("new", "s32le", 48000);
        // With 32 bits the soft tone needs no help, so silence must be true silence here.
        HearAll("new", 48000, hisses: false);

        // Repeats the whole measurement until it succeeds or WaitUntil gives up. One piece of 0.1
        // seconds with both tones right is enough.
        void HearAll(string name, int rate, bool hisses) => WaitUntil(platform, () =>
        {
            sounds = false;
            for (var end = platform.Now + 0.8; platform.Now < end;) platform.CollectEvents(events, platform.Now + 0.02);
            // Recorded once the tones have had 0.8 seconds to die away. It holds noise exactly
            // where the device is expected to hiss.
            var silence = server.Hear(name, rate, 0.1);
            sounds = true;
            // A busy machine leaves holes in the tones, but not everywhere.
            return silence.Any(sample => sample != 0) == hisses && server.Hear(name, rate, 1.3).Chunk(2 * rate / Parts).Any(heard =>
                Measure(heard, ear: 0, 1000) is > 0.9 * Soft and < 1.1 * Soft
                && Measure(heard, ear: 1, 16000) is > 0.95 * Loud and < 1.05 * Loud
                && Measure(heard, ear: 1, 400) < Loud / 100_000);
        });

        // Returns the amplitude of one frequency in one ear, by summing the samples against a
        // turning vector. A piece lasts 0.1 seconds, so 1000 Hz makes 100 whole turns and 400 Hz
        // makes 40. With whole turns the other tones cancel out.
        static double Measure(float[] heard, int ear, int frequency)
        {
            var sum = Complex.Zero;
            var frames = heard.Length / 2;
            for (var i = 0; i < frames; i++) sum += heard[2 * i + ear] * Complex.FromPolarCoordinates(1, 2 * Math.PI * frequency / Parts * i / frames);
            // A sine of amplitude A over n frames sums to A * n / 2, hence the factor of 2.
            return 2 * sum.Magnitude / frames;
        }
    }

    [Fact]
    public void Without_a_display_the_message_says_what_to_do()
    {
        using var _ = new Drivers(video: "none", sound: "dummy");

        var problem = Assert.Throws<PlatformException>(() => new SdlPlatform("Test"));

        Assert.Contains("display", problem.Message);
    }

    /// <summary>
    /// Looks at all events since the last clearing, so an old one counts too. Clear the list before
    /// waiting for another of the same kind.
    /// </summary>
    private bool Happened(PlatformEventKind kind) => events.Exists(e => e.Kind == kind);

    /// <summary>
    /// Asks first and then collects events for up to 20 ms, again and again. Conditions may
    /// therefore have effects of their own, such as reading a microphone. On failure after 20
    /// seconds the message lists the events that did come.
    /// </summary>
    private void WaitUntil(SdlPlatform platform, Func<bool> condition)
    {
        var end = platform.Now + 20;
        while (!condition())
        {
            Assert.True(platform.Now < end, $"It didn't happen. What did: {string.Join("; ", events)}");
            platform.CollectEvents(events, platform.Now + 0.02);
        }
    }

    /// <summary>Which of SDL's drivers serve while this lives.</summary>
    private sealed class Drivers : IDisposable
    {
        public Drivers(string video, string sound)
        {
            // The highest priority, so that environment variables of the machine can't choose
            // other drivers.
            SDL_SetHintWithPriority(SDL_HINT_VIDEO_DRIVER, video, SDL_HintPriority.SDL_HINT_OVERRIDE);
            SDL_SetHintWithPriority(SDL_HINT_AUDIO_DRIVER, sound, SDL_HintPriority.SDL_HINT_OVERRIDE);
        }

        public void Dispose()
        {
            // Hints hold for the whole process, so the next test would otherwise begin with these.
            SDL_ResetHint(SDL_HINT_VIDEO_DRIVER);
            SDL_ResetHint(SDL_HINT_AUDIO_DRIVER);
        }
    }
}
