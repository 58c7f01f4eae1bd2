/*
 * Turns a wave file into interleaved floats, together with the channel count and rate it was
 * recorded at. Read loads the file and walks its chunks: fmt becomes a SampleFormat, which then
 * decodes data, so fmt has to come first. SampleFormat.Read refuses what Decode has no arm for,
 * which lets Decode work without checks of its own. CountChannels walks the same chunks on disk
 * and reads only their heads. Trouble with the content surfaces as InvalidDataException, which
 * WaveEncoding.ReadFile turns into a log entry and null.
 */
using System.Buffers.Binary;
using System.Text;
using Quarl.Host;

namespace Quarl.Audio;

/// <summary>The sound of a RIFF/WAVE file, as it was recorded.</summary>
internal sealed record WaveFile(float[] Samples, int Channels, int SamplingRate)
{
    /// <summary>Chunks of editors and recorders that say nothing about the samples.</summary>
    private static readonly HashSet<string> Harmless =
        ["fact", "LIST", "JUNK", "umid", "minf", "elm1", "bext", "PEAK", "DGDA", "id3", "_PMX", "cue", "regn"];

    /// <summary>Nobody records at other rates: the file is damaged, and would become endless or nothing.</summary>
    public const int LowestRate = 1000, HighestRate = 1_000_000;

    /// <summary>Reads a file, or fails with a text that names the trouble.</summary>
    public static WaveFile Read(string path)
    {
        ReadOnlySpan<byte> rest = File.ReadAllBytes(path);
        // RIFF, its size and WAVE fill the first 12 bytes. The Min lets a shorter file through to
        // the end, where it fails as holding no sound.
        rest = rest[Math.Min(12, rest.Length)..];
        SampleFormat? format = null;
        WaveFile? wave = null;
        while (rest.Length >= 8)
        {
            // Trimming turns "fmt " into "fmt" and "cue " into "cue", the spelling used below and
            // in Harmless.
            var name = Encoding.UTF8.GetString(rest[..4]).Trim();

            var announced = BinaryPrimitives.ReadUInt32LittleEndian(rest[4..]);
            // A chunk may announce more than is left, so the body is cut to what is there:
            // 4294967295 announced with 100 bytes left gives 92. The loop condition keeps the
            // subtraction from going below 0.
            var size = (int)Math.Min(announced, (uint)rest.Length - 8);
            var body = rest.Slice(8, size);
            if (name == "fmt")
            {
                format = SampleFormat.Read(body, path);
            }
            else if (name == "data")
            {
                if (format is null) throw new InvalidDataException($"fmt chunk not found in {path} before data.");
                if (wave is not null) throw new InvalidDataException("Found a second data chunk. Not built to handle that.");
                // Decoding happens at once, with the format read so far; a fmt chunk after this
                // one no longer changes the sound.
                wave = new(format.Decode(body), format.Channels, format.SamplingRate);

                // Recorders that stream don't know the size beforehand, and announce the greatest.
                if (announced > size && announced < int.MaxValue)
                {
                    // The part that is there is still returned; this only reports the loss.
                    Log.Error($"{path} breaks off: only {size} of {announced} bytes of its sound are there. Copy or record it again.");
                }
            }
            else if (!Harmless.Contains(name))
            {
                Log.Info($"Skipping unexpected Chunk in File {path}: {name}.");
            }

            // Chunks begin at even places.
            rest = rest[Math.Min(rest.Length, 8 + size + size % 2)..];
        }

        // Without a data chunk, or with one too short for a single frame, there is nothing to
        // return.
        return wave is { Samples.Length: > 0 } ? wave : throw new InvalidDataException($"{path} holds no sound.");
    }

    /// <summary>The number of channels by a file's head alone; null for what is no such file.</summary>
    public static int? CountChannels(string path)
    {
        using var file = File.OpenRead(path);
        // Twelve bytes hold a chunk's name, its size and the first four bytes of its body.
        Span<byte> head = stackalloc byte[12];
        // The lowest bit of the size adds the padding byte of an odd chunk: a size of 5 moves on
        // by 8 + 5 + 1 = 14.
        for (long next = 12; next + head.Length <= file.Length; next += 8 + BinaryPrimitives.ReadUInt32LittleEndian(head[4..]) + (head[4] & 1))
        {
            file.Position = next;
            file.ReadExactly(head);
            // In the fmt body the format code comes first and the channel count 2 bytes in, which
            // is place 10 of the head. The count is not checked as in Read, so a file counted here
            // may still be refused there.
            if (head.StartsWith("fmt "u8)) return BinaryPrimitives.ReadUInt16LittleEndian(head[10..]);
        }
        return null;
    }

    /// <summary>
    /// An instance comes only from Read below, so Channels is above 0 and Bits at least 8, and
    /// Decode can divide by both.
    /// </summary>
    private sealed record SampleFormat(WaveEncoding.Format Code, int Channels, int SamplingRate, int Bits)
    {
        public static SampleFormat Read(ReadOnlySpan<byte> chunk, string path)
        {
            // The fields read below end with the bits at 14 and 15.
            if (chunk.Length < 16) throw new InvalidDataException($"The fmt chunk of {path} is too short.");
            var code = (WaveEncoding.Format)BinaryPrimitives.ReadUInt16LittleEndian(chunk);
            var extensible = code == WaveEncoding.Format.Extensible;
            // An extensible chunk keeps its real code at 24. If it is too short for that, the code
            // stays Extensible and is refused below.
            if (extensible && chunk.Length >= 26) code = (WaveEncoding.Format)BinaryPrimitives.ReadUInt16LittleEndian(chunk[24..]);
            int channels = BinaryPrimitives.ReadUInt16LittleEndian(chunk[2..]);
            var rate = BinaryPrimitives.ReadInt32LittleEndian(chunk[4..]);
            int bits = BinaryPrimitives.ReadUInt16LittleEndian(chunk[14..]);
            if (code is not (WaveEncoding.Format.PCM or WaveEncoding.Format.IEEE_Float or WaveEncoding.Format.u_Law))
            {
                // A code that the enum names, such as A_Law, is called unsupported, and one that
                // it lacks, such as 2, unrecognized.
                throw new InvalidDataException((extensible, Enum.IsDefined(code)) switch
                {
                    (false, true) => $"Unsupported Format: ({code}) on file {path}",
                    (false, false) => $"Unrecognized Format: ({code}) on file {path}",
                    (true, true) => $"Unexpected Data Format Code: ({code}) on file {path}",
                    (true, false) => $"Unrecognized Data Format Code: ({code}) on file {path}",
                });
            }

            // These pairs match the arms in Decode. A new pair needs its own arm there, or one of
            // the wildcard arms takes it and misreads the bytes.
            var readable = (code, bits) is (WaveEncoding.Format.PCM, 8 or 16 or 24 or 32) or (WaveEncoding.Format.IEEE_Float, 32 or 64)
                or (WaveEncoding.Format.u_Law, 8);
            return readable && channels > 0 && rate is >= LowestRate and <= HighestRate
                ? new(code, channels, rate, bits)
                : throw new InvalidDataException($"No way to read {path}: {code} of {bits} bits, {channels} channels, {rate} Hz.");
        }

        /// <summary>Whole samples within ±1; whole numbers by the largest one that their width can hold.</summary>
        public float[] Decode(ReadOnlySpan<byte> data)
        {
            var width = Bits / 8;
            // Dividing first drops a broken sample and then a broken frame: 11 bytes of 16-bit
            // stereo make 5 samples, of which 4 are kept.
            var samples = new float[data.Length / width / Channels * Channels];
            for (var i = 0; i < samples.Length; i++)
            {
                var sample = data.Slice(i * width, width);
                // Floats pass unscaled. Eight bits are unsigned with silence at 128, so 255 gives
                // 1. In 24 bits the sbyte cast carries the sign: FF FF FF becomes 65535 - 65536 =
                // -1.
                samples[i] = (Code, Bits) switch
                {
                    (WaveEncoding.Format.IEEE_Float, 32) => BinaryPrimitives.ReadSingleLittleEndian(sample),
                    (WaveEncoding.Format.IEEE_Float, _) => (float)BinaryPrimitives.ReadDoubleLittleEndian(sample),
                    (WaveEncoding.Format.u_Law, _) => ExpandMuLaw(sample[0]) / 32767f,
                    (_, 8) => (sample[0] - 128) / 127f,
                    (_, 16) => BinaryPrimitives.ReadInt16LittleEndian(sample) / 32767f,
                    (_, 24) => (sample[0] | sample[1] << 8 | (sbyte)sample[2] << 16) / 8388607f,
                    _ => BinaryPrimitives.ReadInt32LittleEndian(sample) / 2147483647f,
                };
            }

            return samples;
        }

        /// <summary>G.711: a sign, three bits of magnitude, four bits of detail, all inverted.</summary>
        private static int ExpandMuLaw(byte value)
        {
            // The inversion flips the sign bit too, so the sign is taken from the value itself.
            // The 132 added before the shift comes off after it: 0xFF gives 132 - 132 = 0, and
            // 0x00 gives 132 - (252 << 7) = -32124.
            var bits = ~value;
            var magnitude = ((bits & 15) * 8 + 132) << (bits >> 4 & 7);
            return (value & 128) == 0 ? 132 - magnitude : magnitude - 132;
        }
    }
}
