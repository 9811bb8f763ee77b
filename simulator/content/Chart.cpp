#include "simulator/content/Chart.h"

#include <openssl/evp.h>
#include <zlib.h>

namespace Content {
namespace {

constexpr int width = 900, height = 120, margin = 4;

enum Ink : unsigned char { Clear, Rise, Fall, Amount, Line, Rule };
constexpr unsigned char palette[] = {0, 0, 0, 232, 72, 72, 46, 170, 96, 72, 132, 214, 226, 160, 24, 128, 128, 128};
constexpr unsigned char opacity[] = {0, 255, 255, 255, 255, 70};

template <std::size_t count>
std::string Bytes(const unsigned char (&bytes)[count])
{
    return {std::begin(bytes), std::end(bytes)};
}

std::string BigEndian(std::uint32_t number)
{
    return {char(number >> 24), char(number >> 16), char(number >> 8), char(number)};
}

std::string Chunk(const std::string& name, const std::string& data)
{
    const std::string checked = name + data;
    return BigEndian(data.size()) + checked
           + BigEndian(crc32(0, reinterpret_cast<const Bytef*>(checked.data()), checked.size()));
}

class CPicture {
public:
    void Fill(int left, int right, int oneY, int otherY, Ink ink)
    {
        for (int y = std::max(std::min(oneY, otherY), 0); y <= std::min(std::max(oneY, otherY), height - 1); ++y)
            for (int x = std::max(left, 0); x < std::min(right, width); ++x)
                m_rows[y * (width + 1) + 1 + x] = ink;
    }

    CString AsDataAddress() const
    {
        uLongf size = compressBound(m_rows.size());
        std::string packed(size, 0);
        compress(reinterpret_cast<Bytef*>(packed.data()), &size, m_rows.data(), m_rows.size());
        packed.resize(size);
        constexpr unsigned char bytesOfPalette[] = {8, 3, 0, 0, 0};
        const std::string png =
            "\x89PNG\r\n\x1a\n" + Chunk("IHDR", BigEndian(width) + BigEndian(height) + Bytes(bytesOfPalette))
            + Chunk("PLTE", Bytes(palette)) + Chunk("tRNS", Bytes(opacity)) + Chunk("IDAT", packed) + Chunk("IEND", "");
        std::string text(png.size() * 4 / 3 + 4, 0);
        text.resize(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                    reinterpret_cast<const unsigned char*>(png.data()), png.size()));
        return "data:image/png;base64," + text;
    }

private:
    std::vector<unsigned char> m_rows =
        std::vector<unsigned char>((width + 1) * height);  // each begins with its filter, 0
};

int YOf(double value, double least, double most)
{
    const double part = most > least ? (value - least) / (most - least) : 0.5;
    return height - 1 - margin - static_cast<int>(std::lround(part * (height - 1 - 2 * margin)));
}

void DrawColumns(CPicture& picture, const std::vector<double>& values)
{
    const double least = std::min(std::ranges::min(values), 0.0), most = std::max(std::ranges::max(values), 0.0);
    const double step = 1.0 * width / values.size();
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
    int before = YOf(values.front(), least, most);
    for (int x = int(step / 2); x < width - step / 2; ++x) {
        const double at = std::max(x / step - 0.5, 0.0);
        const auto index = static_cast<std::size_t>(at);
        const int y =
            YOf(std::lerp(values[index], values[std::min(index + 1, values.size() - 1)], at - index), least, most);
        picture.Fill(x, x + 2, std::min(before, y), std::max(before, y) + 1, Line);
        before = y;
    }
}

Html Legend(const char* mark, const ChartSeries& series)
{
    if (series.values.empty())
        return {};
    const auto [least, most] = std::ranges::minmax(series.values);
    return fmt::format("{}：{} {} ~ {}　", mark, series.name, Number(least, series.decimals),
                       Number(most, series.decimals));
}

}  // namespace

Html Chart(const ChartSeries& columns, const ChartSeries& line)
{
    if (columns.values.empty() && line.values.empty())
        return {};
    CPicture picture;
    for (const double level : {0.0, 0.5, 1.0})
        picture.Fill(0, width, YOf(level, 0, 1), YOf(level, 0, 1), Rule);
    if (!columns.values.empty())
        DrawColumns(picture, columns.values);
    if (!line.values.empty())
        DrawLine(picture, line.values);
    return Html::Fill("<div><img width=100% height=120 src=\"{}\"></div>", picture.AsDataAddress())
           + Remark(Legend("柱", columns) + Legend("線", line));
}

}  // namespace Content
