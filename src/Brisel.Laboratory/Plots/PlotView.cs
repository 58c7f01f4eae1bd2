using Quarl.Host;
using ScottPlot;
using SkiaSharp;
using Fonts = Quarl.Host.Fonts;

namespace Brisel.Laboratory;

/// <summary>Shows a plot. It is drawn anew for each picture, sharp at any size.</summary>
public sealed class PlotView : Graphic
{
    private Plot? plot;

    static PlotView() => ScottPlot.Fonts.FontResolvers.Insert(0, new ProgramFonts());

    public Plot? Plot
    {
        get => plot;
        set => Change(ref plot, value);
    }

    /// <summary>An empty plot in the look of all others.</summary>
    public static Plot NewPlot(string xLabel, string yLabel)
    {
        // The library's own sizes are meant for small windows.
        var plot = new Plot { ScaleFactor = Theme.SmallSize / 14 };
        plot.XLabel(xLabel);
        plot.YLabel(yLabel);
        plot.Font.Set(nameof(ProgramFonts));
        plot.FigureBackground.Color = ToPlot(Theme.Surface);
        plot.Axes.Color(ToPlot(Theme.Text));
        (plot.Legend.OutlineWidth, plot.Legend.ShadowColor) = (0, Colors.Transparent);
        (plot.Legend.Margin, plot.Legend.Padding) = (new(0), new(0));
        return plot;
    }

    public static ScottPlot.Color ToPlot(Quarl.Host.Color color) => new(color.R, color.G, color.B, color.A);

    protected override void Draw(SKCanvas canvas, SKSize size, float opacity)
    {
        if (plot is null) return;
        canvas.ClipRect(SKRect.Create(size));
        plot.Render(canvas, new PixelRect(0, size.Width, size.Height, 0));
    }

    /// <summary>Gives the plots the typefaces of all other texts, whatever family they name.</summary>
    private sealed class ProgramFonts : IFontResolver
    {
        public SKTypeface CreateTypeface(string fontName, FontWeight weight, FontSlant slant, FontSpacing spacing) =>
            Fonts.Typeface((int)weight);

        public SKTypeface CreateTypeface(string fontName, bool bold, bool italic) =>
            Fonts.Typeface(bold ? Fonts.Bold : Fonts.Regular);
    }
}
