/*
 * Turns up to two series of numbers into an HTML table that holds a PNG picture, its scale, its
 * dates and a legend. Chart paints horizontal rules, then columns, then the line into one
 * CPicture, and the order matters because Fill overwrites pixels while the line looks at what lies
 * under it. A pixel is one byte, ink times 16 plus shade, and this byte is also its index in the
 * palette that AsDataAddress writes. YOf places values for both series, so they share the same
 * margins even though their scales differ.
 */
#include "simulator/content/Chart.h"

#include <openssl/evp.h>
#include <zlib.h>

namespace Content {
namespace {

// The picture has twice the size at which it is shown, so that scaling smooths it.
constexpr int width = 2400, height = 240, margin = 8, shownHeight = height / 2;
// Counted in picture pixels. DrawSegment also uses it as padding around a segment, which must stay
// above the line's reach of lineWidth / 2 + 0.5.
constexpr double lineWidth = 4;

// Ink: the colours of the chart, such as that of rising columns. The picture's palette has `shades` entries for each,
// from transparent to full.
enum Ink : unsigned char { Rise, Fall, Amount, Line, Rule, InkCount };
// Five inks of 16 shades make 80 palette entries. The product must not exceed 256, because a pixel
// is one byte.
constexpr int shades = 16;
struct Paint {
    unsigned char red, green, blue, opacity;
};
// In the order of Ink, since the ink is the index. Only Line is fully opaque; the rest let the
// page's background show through.
constexpr Paint paints[InkCount] = {
    {224, 72, 72, 150}, {46, 160, 96, 150}, {96, 140, 190, 110}, {208, 130, 0, 255}, {128, 128, 128, 70}};

// PNG stores numbers with the highest byte first: 2400 is 0x960 and becomes 00 00 09 60.
std::string BigEndian(std::uint32_t number)
{
    return {char(number >> 24), char(number >> 16), char(number >> 8), char(number)};
}

// The length counts the data alone, but the checksum covers the name as well.
std::string Chunk(const std::string& name, const std::string& data)
{
    const std::string checked = name + data;
    return BigEndian(data.size()) + checked
           + BigEndian(crc32(0, reinterpret_cast<const Bytef*>(checked.data()), checked.size()));
}

class CPicture {
public:
    // `right` is exclusive, while both rows are inclusive and may come in either order, so equal
    // rows still paint a stripe one pixel high. Parts outside the picture are cut off.
    void Fill(int left, int right, int oneY, int otherY, Ink ink)
    {
        for (int y = std::max(std::min(oneY, otherY), 0); y <= std::min(std::max(oneY, otherY), height - 1); ++y)
            for (int x = std::max(left, 0); x < std::min(right, width); ++x)
                At(x, y) = ShadeOf(ink, 1);
    }

    // Measures how far each pixel near the segment lies from it. The segment must run from left to
    // right, because only the vertical ends are sorted.
    void DrawSegment(double fromX, double fromY, double toX, double toY)
    {
        // At least 1, so that a segment without length doesn't divide by zero.
        const double wayX = toX - fromX, wayY = toY - fromY, square = std::max(wayX * wayX + wayY * wayY, 1.0);
        const int top = static_cast<int>(std::min(fromY, toY) - lineWidth),
                  bottom = static_cast<int>(std::max(fromY, toY) + lineWidth);
        for (int y = std::max(top, 0); y <= std::min(bottom, height - 1); ++y) {
            for (int x = std::max(static_cast<int>(fromX - lineWidth), 0); x < std::min(toX + lineWidth, 1.0 * width);
                 ++x) {
                // The nearest point of the segment, 0 at its start and 1 at its end. From (0,0) to
                // (10,0), pixel (4,2) has part 0.4 and distance 2, so it is half covered. The
                // clamping rounds the ends, which closes the corners between segments.
                const double part = std::clamp(((x - fromX) * wayX + (y - fromY) * wayY) / square, 0.0, 1.0);
                const double distance = std::hypot(x - fromX - part * wayX, y - fromY - part * wayY);
                Cover(At(x, y), std::clamp(lineWidth / 2 + 0.5 - distance, 0.0, 1.0));
            }
        }
    }

    CString AsDataAddress() const
    {
        // `size` goes in as the room available and comes back as the bytes used, hence the second
        // resize.
        uLongf size = compressBound(m_rows.size());
        std::string packed(size, 0);
        compress(reinterpret_cast<Bytef*>(packed.data()), &size, m_rows.data(), m_rows.size());
        packed.resize(size);
        std::string colors, opacities;
        for (const Paint& paint : paints) {
            for (int shade = 0; shade < shades; ++shade) {
                colors += {char(paint.red), char(paint.green), char(paint.blue)};
                // Rise has opacity 150, so its shades 0, 8 and 15 get 0, 80 and 150.
                opacities += char(paint.opacity * shade / (shades - 1));
            }
        }
        // The palette has to precede its opacities, and both the pixels. After the width and
        // height, 8 and 3 mean 8 bits per pixel and colours from a palette.
        const std::string png =
            "\x89PNG\r\n\x1a\n" + Chunk("IHDR", BigEndian(width) + BigEndian(height) + std::string{8, 3, 0, 0, 0})
            + Chunk("PLTE", colors) + Chunk("tRNS", opacities) + Chunk("IDAT", packed) + Chunk("IEND", "");
        // Base64 makes 4 characters of 3 bytes, and EVP_EncodeBlock adds a null. For 4 bytes that
        // is 8 + 1, just what 4 * 4 / 3 + 4 gives. The returned length leaves out the null.
        std::string text(png.size() * 4 / 3 + 4, 0);
        text.resize(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                    reinterpret_cast<const unsigned char*>(png.data()), png.size()));
        return "data:image/png;base64," + text;
    }

private:
    static unsigned char ShadeOf(Ink ink, double part)
    {
        // Half a Line pixel is 3 * 16 + 8 = 56.
        return static_cast<unsigned char>(ink * shades + std::lround(part * (shades - 1)));
    }

    // Draws the line into a pixel of which it covers `part` (0 to 1). Over a column the line has hard edges, because
    // the palette has no mixed colours.
    static void Cover(unsigned char& pixel, double part)
    {
        // Shade 0 is transparent in each ink, so such a pixel counts as bare. On line pixels the
        // stronger shade wins; otherwise the faint edge of one segment would wipe out the end of
        // the one before.
        const bool isBare = pixel % shades == 0, isLine = pixel / shades == Line;
        if (isBare || isLine)
            pixel = std::max(isLine ? pixel : ShadeOf(Line, 0), ShadeOf(Line, part));
        else if (part >= 0.5)
            pixel = ShadeOf(Line, 1);
    }

    // Skips the filter byte of each row, so (0, 1) is at 2401 + 1. It checks no bounds; callers
    // clip first.
    unsigned char& At(int x, int y) { return m_rows[y * (width + 1) + 1 + x]; }

    // m_rows: the picture as a PNG file has it. The first byte of a row is the number of its filter, here 0.
    std::vector<unsigned char> m_rows = std::vector<unsigned char>((width + 1) * height);
};

// The greatest value lands on row 8 and the least on row 231, as rows count downwards. When all
// values are equal, they go to row 119 in the middle.
int YOf(double value, double least, double most)
{
    const double part = most > least ? (value - least) / (most - least) : 0.5;
    return height - 1 - margin - static_cast<int>(std::lround(part * (height - 1 - 2 * margin)));
}

void DrawColumns(CPicture& picture, const std::vector<double>& values)
{
    // Zero belongs to the scale, so that the columns have a base to stand on. `values` must not be
    // empty.
    const double least = std::min(std::ranges::min(values), 0.0), most = std::max(std::ranges::max(values), 0.0);
    const double step = 1.0 * width / values.size();
    // A column fills the middle 60% of its step: with 100 values the step is 24 and the first
    // column covers pixels 4 to 19. The + 1 keeps it at least one pixel wide. Without negative
    // values all columns take the Amount ink; otherwise zero is drawn as Fall.
    for (std::size_t i = 0; i < values.size(); ++i)
        picture.Fill(int((i + 0.2) * step), int((i + 0.8) * step) + 1, YOf(0, least, most), YOf(values[i], least, most),
                     least == 0      ? Amount
                     : values[i] > 0 ? Rise
                                     : Fall);
}

void DrawLine(CPicture& picture, const std::vector<double>& values)
{
    const auto [least, most] = std::ranges::minmax(values);
    const double step = 1.0 * width / values.size();
    // Points sit in the middle of their steps, above the columns if both series have equally many
    // values. A single value draws nothing.
    for (std::size_t i = 1; i < values.size(); ++i)
        picture.DrawSegment((i - 0.5) * step, YOf(values[i - 1], least, most), (i + 0.5) * step,
                            YOf(values[i], least, most));
}

// Gives the range of the values themselves, without the zero that DrawColumns adds to its scale.
Html Legend(const char* mark, const ChartSeries& series)
{
    if (series.values.empty())
        return {};
    const auto [least, most] = std::ranges::minmax(series.values);
    return fmt::format("{}：{} {} ~ {}　", mark, series.name, Number(least, series.decimals),
                       Number(most, series.decimals));
}

}  // namespace

// The first cell of a row must be its date. The last row is the oldest, so it gives the left end.
ChartSpan SpanOfRows(const std::vector<Cells>& newestFirst)
{
    return newestFirst.empty() ? ChartSpan() : ChartSpan{newestFirst.back().front(), newestFirst.front().front()};
}

Html Chart(const ChartSeries& columns, const ChartSeries& line, const ChartSpan& span)
{
    if (columns.values.empty() && line.values.empty())
        return {};
    CPicture picture;
    // Rows 231, 119 and 8: the bottom, middle and top of the area that YOf uses.
    for (const double level : {0.0, 0.5, 1.0})
        picture.Fill(0, width, YOf(level, 0, 1), YOf(level, 0, 1), Rule);
    if (!columns.values.empty())
        DrawColumns(picture, columns.values);
    if (!line.values.empty())
        DrawLine(picture, line.values);

    // Writes the highest and the lowest value of the line beside the chart, or those of the columns when there is no
    // line.
    const ChartSeries& scaled = line.values.empty() ? columns : line;
    // Not empty here, because the case of two empty series has returned above. For columns the
    // zero is added again so that the labels match the scale of DrawColumns.
    auto [least, most] = std::ranges::minmax(scaled.values);
    if (line.values.empty())
        std::tie(least, most) = std::pair(std::min(least, 0.0), std::max(most, 0.0));
    return Html::Fill("<table width=100% cellspacing=0 cellpadding=0><tr><td colspan=2 rowspan=2 width=100%>"
                      "<img width=100% height={} src=\"{}\"></td><td width=80 align=right valign=top>{}</td></tr>"
                      "<tr><td width=80 align=right valign=bottom>{}</td></tr>"
                      "<tr><td align=left>{}</td><td align=right>{}</td><td></td></tr></table>",
                      std::to_string(shownHeight), picture.AsDataAddress(), Number(most, scaled.decimals),
                      Number(least, scaled.decimals), span.first, span.last)
           + Remark(Legend("柱", columns) + Legend("線", line));
}

}  // namespace Content
