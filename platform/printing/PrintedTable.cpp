/*
 * Lays a table out for paper and draws it sheet by sheet. The constructor does all the measuring:
 * it settles font and column widths, breaks the rows into printed lines and notes the line each
 * sheet starts with. Print only reads these results, so sheets can be drawn in any order and more
 * than once. CountSheets and PrintSheet join several tables under one running sheet number.
 */
#include "platform/printing/PrintedTable.h"

#include "platform/drawing/DC.h"

#include <numeric>

namespace {

constexpr int POINTS_PER_INCH = 72;
constexpr int LARGEST_POINTS = 10, SMALLEST_POINTS = 6;
constexpr COLORREF INK = RGB(0, 0, 0), ROW_RULE = RGB(210, 210, 210);

// In UTF-8 each byte after a character's first has the form 10xxxxxx. 中 is E4 B8 AD: the last two
// bytes continue it, so it is never cut apart.
bool ContinuesCharacter(char byte)
{
    return (byte & 0xC0) == 0x80;
}

// Breaks a text at its line ends and where `width` is used up, but never before the first character of a line.
std::vector<CString> BreakIntoLines(std::string_view text, const CFont& font, int width)
{
    // Starts with one line, so an empty text still takes up a line.
    std::vector<CString> lines(1);
    int used = 0;
    while (!text.empty()) {
        // The first byte is taken whatever it is, so the loop moves on even in malformed text.
        const auto end = std::find_if_not(text.begin() + 1, text.end(), ContinuesCharacter);
        const std::string_view character(text.begin(), end);
        text.remove_prefix(character.size());
        const int needed = font.GetTextWidth(character);
        // With a width of 100 and characters of 30, three fit and the fourth starts a line.
        // Without `used > 0`, a character wider than the column would leave an empty line before
        // it. "\r" is dropped, so "\r\n" breaks once.
        if (character == "\n" || (character != "\r" && used > 0 && used + needed > width)) {
            lines.emplace_back();
            used = 0;
        }
        if (character != "\n" && character != "\r") {
            lines.back() += character;
            used += needed;
        }
    }
    return lines;
}

UINT FormatOf(PrintedTable::Align align)
{
    using enum PrintedTable::Align;
    // Vertical centring works only together with DT_SINGLELINE, and DT_NOPREFIX keeps an & in the
    // text visible.
    return (align == Left     ? DT_LEFT
            : align == Center ? DT_CENTER
                              : DT_RIGHT)
           | DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX;
}

}  // namespace

CTableSheets::CTableSheets(PrintedTable table, const CRect& room, int dotsPerInch)
    : m_table(std::move(table))
    , m_room(room)
{
    if (std::ranges::any_of(m_table.columns, [](const auto& column) { return !column.head.empty(); })) {
        for (const auto& column : m_table.columns)
            m_heads.push_back({column.head, INK});
    }
    // Gives each row exactly one cell per column. MeasureColumns and PrintLine use a cell's index
    // for widths and columns, so this must come before them.
    for (auto& row : m_table.rows)
        row.resize(m_table.columns.size());
    FitColumns(dotsPerInch);
    for (const auto& row : m_table.rows)
        AddLinesOf(row);

    // In a room 1000 high with lines of 50, title and heads leave 900, which is 18 lines. At least
    // 1 is needed, or the loop below would never advance.
    const size_t linesPerSheet = std::max((m_room.Height() - GetHeadHeight()) / GetLineHeight(), 1);
    // 40 lines at 18 per sheet start sheets at 0, 18 and 36. A table without lines still gets one
    // sheet, for its title and heads.
    for (size_t first = 0; first == 0 || first < m_lines.size(); first += linesPerSheet)
        m_firstLines.push_back(first);
}

void CTableSheets::Print(CDC& dc, int sheet) const
{
    const int hair = std::max(m_font.GetHeight() / 30, 1);
    int top = m_room.top;
    dc.SetBkMode(TRANSPARENT);
    if (!m_table.title.empty()) {
        dc.SetFont(m_font.WithWeight(FW_BOLD));
        dc.SetTextColor(INK);
        dc.TextOut(m_room.left, top, m_table.title);
        // Title and heads must move `top` by as much as GetHeadHeight counts, or the last lines
        // would leave the room.
        top += GetLineHeight();
    }
    dc.SetFont(m_font);
    if (!m_heads.empty()) {
        PrintLine(dc, m_heads, top);
        top += GetLineHeight();
        dc.FillSolidRect(m_room.left, top - hair, m_room.Width(), hair, INK);
    }

    const size_t end = sheet + 1 < GetSheetCount() ? m_firstLines[sheet + 1] : m_lines.size();
    for (size_t index = m_firstLines.at(sheet); index < end; ++index) {
        PrintLine(dc, m_lines[index].cells, top);
        top += GetLineHeight();
        // The rule lies within the bottom of the line just printed and so needs no height of its
        // own. Rows broken into several lines get it only after the last.
        if (m_lines[index].endsRow && !m_heads.empty())
            dc.FillSolidRect(m_room.left, top - hair, m_room.Width(), hair, ROW_RULE);
    }
}

void CTableSheets::FitColumns(int dotsPerInch)
{
    const int count = static_cast<int>(m_table.columns.size());
    // What the columns and the gaps between them leave free, negative if they are too wide. The
    // gap depends on the font, so it is worked out anew at each call.
    const auto spare = [&] {
        return m_room.Width() - std::reduce(m_widths.begin(), m_widths.end()) - (count - 1) * GetGap();
    };
    // Makes the letters smaller until all columns fit. A table with one column is running text, and keeps the largest
    // letters.
    for (int points = LARGEST_POINTS; points >= (count > 1 ? SMALLEST_POINTS : LARGEST_POINTS); --points) {
        // 10 points at 300 dots per inch give 3000 / 72 = 41 dots.
        m_font = CFont(FACE_FIGURES, points * dotsPerInch / POINTS_PER_INCH);
        MeasureColumns();
        if (spare() >= 0)
            break;
    }
    // Without columns there is no widest one, and the share below would divide by 0.
    if (count == 0)
        return;
    // Takes half a letter height at a time from whichever column is widest, so narrow ones keep
    // their width longest. A column no wider than one step is not cut, which keeps all widths
    // above 0.
    for (int step = m_font.GetHeight() / 2; spare() < 0 && std::ranges::max(m_widths) > step;)
        *std::ranges::max_element(m_widths) -= step;
    // The free space is read once, before the widths grow. 100 dots over three columns add 33 to
    // each, and the last dot stays unused.
    for (const int share = std::max(spare(), 0) / count; int& width : m_widths)
        width += share;
}

void CTableSheets::MeasureColumns()
{
    m_widths.assign(m_table.columns.size(), 0);
    const auto measure = [this](const PrintedTable::Row& row) {
        for (size_t column = 0; column < row.size(); ++column)
            m_widths[column] =
                std::max(m_widths[column], std::min(m_font.GetTextWidth(row[column].text), m_room.Width()));
    };
    measure(m_heads);
    std::ranges::for_each(m_table.rows, measure);
}

void CTableSheets::AddLinesOf(const PrintedTable::Row& row)
{
    const size_t first = m_lines.size();
    for (size_t column = 0; column < row.size(); ++column) {
        size_t index = first;
        for (CString& text : BreakIntoLines(row[column].text, m_font, m_widths[column])) {
            // The cells of a row stand side by side, so a line is added only when a cell needs
            // more than those before it. Cells of one and three lines give three lines, two of
            // them empty in the first column.
            if (index == m_lines.size())
                m_lines.push_back({PrintedTable::Row(row.size()), false});
            m_lines[index++].cells[column] = {std::move(text), row[column].color};
        }
    }
    // A row without cells adds no line, and then the row before must not be marked again.
    if (m_lines.size() > first)
        m_lines.back().endsRow = true;
}

void CTableSheets::PrintLine(CDC& dc, const PrintedTable::Row& cells, int top) const
{
    int left = m_room.left;
    for (size_t column = 0; column < cells.size(); ++column) {
        dc.SetTextColor(cells[column].color);
        dc.DrawText(cells[column].text, CRect(left, top, left + m_widths[column], top + GetLineHeight()),
                    FormatOf(m_table.columns[column].align));
        left += m_widths[column] + GetGap();
    }
}

int CTableSheets::GetHeadHeight() const
{
    return (!m_table.title.empty() + !m_heads.empty()) * GetLineHeight();
}

int CountSheets(const std::vector<CTableSheets>& tables)
{
    int count = 0;
    for (const CTableSheets& table : tables)
        count += table.GetSheetCount();
    return count;
}

void PrintSheet(CDC& dc, const std::vector<CTableSheets>& tables, int sheet)
{
    // With tables of 3 and 2 sheets, sheet 4 becomes 4 - 3 = 1, the second sheet of the second
    // table. A number past the end draws nothing.
    for (const CTableSheets& table : tables) {
        if (sheet < table.GetSheetCount())
            return table.Print(dc, sheet);
        sheet -= table.GetSheetCount();
    }
}
