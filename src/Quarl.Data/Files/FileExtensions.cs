/*
 * Appends and tests file endings by plain string work on the name alone, without touching the
 * disk; both sides share the constants, whose leading dot is part of the ending.
 */
namespace Quarl.IO;

/// <summary>The endings of the app's own files.</summary>
public static class FileExtensions
{
    public const string JSON = ".json";
    public const string CSV = ".csv";
    public const string XML = ".xml";
    public const string QUARL = ".quarl";
    public const string JSONS = ".jsons";

    public static string AddJsonExtension(this string name) => name + JSON;

    /// <summary>
    /// Appends unconditionally, so "a.csv" becomes "a.csv.csv"; DataFile.PrepareFileName therefore
    /// tests the ending first, ignoring case.
    /// </summary>
    public static string AddCsvExtension(this string name) => name + CSV;

    public static string AddXmlExtension(this string name) => name + XML;

    public static string AddQuarlExtension(this string name) => name + QUARL;

    public static bool HasJsonExtension(this string name) => name.EndsWith(JSON, StringComparison.Ordinal);

    /// <summary>
    /// Case counts: "A.CSV" gives false.
    /// </summary>
    public static bool HasCsvExtension(this string name) => name.EndsWith(CSV, StringComparison.Ordinal);

    public static bool HasXmlExtension(this string name) => name.EndsWith(XML, StringComparison.Ordinal);

    public static bool HasQuarlExtension(this string name) => name.EndsWith(QUARL, StringComparison.Ordinal);

    /// <summary>
    /// The two JSON tests exclude each other, as "a.jsons" ends in "s".
    /// </summary>
    public static bool HasJsonsExtension(this string name) => name.EndsWith(JSONS, StringComparison.Ordinal);
}
