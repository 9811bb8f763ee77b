/*
 * Draws columns of short texts without a window of its own. Draw asks the virtual LayoutColumns
 * for widths, then fills the rectangle column by column from the left, shortening each text to its
 * cell. Both layouts start from the same measured widths and differ in how they share out spare or
 * lacking space.
 */
#include "trade/options/DataTable.h"

#include "ui/style/FontMgr.h"

#include <numeric>

namespace {

constexpr int ROW_MARGIN = 4;
constexpr int LEAST_LABEL_CHARACTERS = 3;

int WideWidth(const CFontRef& font)
{
    return 2 * font.GetCjkWidth();
}

// Shortens a text to fit into `room`. Shows only dots where not even its first letter fits.
CString FitCellText(cstr text, const CFontRef& font, int room)
{
    // Example with a digit width of 8 and a CJK width of 16: a longer text is returned whole above
    // 48 pixels, becomes two dots from 33 to 48, one dot from 8 to 32, and nothing below 8.
    const int digit = font.GetDigitWidth();
    if (text.empty())
        return text;
    if (font.CalcTextSize(text).cx <= digit)
        return room > digit ? text : CString(room >= digit / 2 ? "." : "");
    if (room > WideWidth(font) * 3 / 2)
        return text;
    return room > WideWidth(font) ? ".." : (room >= digit ? "." : "");
}

}  // namespace

CDataTable::CDataTable(std::vector<Column> columns)
    : m_columns(std::move(columns))
{
}

int CDataTable::MeasureRow(std::initializer_list<const CFontRef*> fonts)
{
    int height = 0;
    for (const CFontRef* font : fonts)
        height = std::max(height, font->GetHeight() + ROW_MARGIN);
    return height;
}

void CDataTable::Draw(CDC& dc, const CRect& rect) const
{
    int rowHeight = 0;
    // All columns use the height of the tallest font, so that their rows line up.
    for (const Column& column : m_columns)
        rowHeight = std::max(rowHeight, MeasureRow({column.font}));
    const std::vector<int> widths = LayoutColumns(rect.Width());
    CRect room = rect;
    for (std::size_t index = 0; index < m_columns.size() && room.Width() > 0; ++index) {
        const Column& column = m_columns[index];
        CRect cell = TakeLeft(room, std::min(widths[index], room.Width()));
        cell.bottom = cell.top + rowHeight;
        dc.SetFont(column.font->GetFont());
        dc.SetTextColor(column.color);
        // A row whose bottom touches the rectangle's bottom is left out: three rows of 20 pixels
        // need a height of 61, not 60.
        for (std::size_t row = 0; row < column.texts.size() && cell.bottom < rect.bottom; ++row) {
            dc.DrawText(FitCellText(column.texts[row], *column.font, cell.Width()), cell, DT_CELL | column.format);
            cell.OffsetRect(0, rowHeight);
        }
    }
}

std::vector<int> CDataTable::LayoutColumns(int room) const
{
    std::vector<int> widths = MeasureColumns();
    // Example: widths of 30 and 40 in a room of 100 leave 30 spare, so the columns become 45 and
    // 55. If the room is too small, spare is 0 and Draw cuts off at the right.
    const int spare = std::max(room - std::reduce(widths.begin(), widths.end()), 0);
    const int filled = static_cast<int>(std::ranges::count_if(widths, [](int width) { return width > 0; }));
    for (int& width : widths)
        width += spare / std::max(filled, 1);
    return widths;
}

std::vector<int> CDataTable::MeasureColumns() const
{
    std::vector<int> widths;
    for (const Column& column : m_columns) {
        int longest = 0;
        for (cstr text : column.texts)
            longest = std::max(longest, column.font->CalcTextSize(text).cx);
        widths.push_back(longest > 0 ? longest + WideWidth(*column.font) : 0);
    }
    return widths;
}

COptDataTable::COptDataTable(std::vector<Column> columns, int labelColumn)
    : CDataTable(std::move(columns))
    , m_labelColumn(labelColumn)
{
}

std::vector<int> COptDataTable::LayoutColumns(int room) const
{
    std::vector<int> widths = MeasureColumns();
    const int lacking = std::max(std::reduce(widths.begin(), widths.end()) - room, 0);
    const int least = LEAST_LABEL_CHARACTERS * WideWidth(*m_columns.at(m_labelColumn).font);
    // Example with a least width of 96: a label of 120 and two values of 60 lack 20 in a room of
    // 220, so the label shrinks to 100.
    const int label = lacking > 0 ? std::max(widths[m_labelColumn] - lacking, least) : widths[m_labelColumn];
    // The value columns share the rest equally, whatever their texts need, which keeps calls and
    // puts symmetrical around the labels.
    std::ranges::fill(widths, std::max(room - label, 0) / std::max<int>(widths.size() - 1, 1));
    widths[m_labelColumn] = label;
    return widths;
}
