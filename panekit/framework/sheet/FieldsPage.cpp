// The settings page that is built from a list of fields: it lays them out and passes events to their editors.
#include "panekit/framework/sheet/FieldEditor.h"
#include "panekit/framework/sheet/ModePropertySheet.h"
#include "platform/core/ScopeExit.h"
#include "platform/resources/Resources.h"

namespace {

using Line = CFieldEditor::Line;

constexpr int FIRST_ID = 1000;

// Dialog units
constexpr int EDGE = 8;
constexpr int GAP = CFieldEditor::GAP;
constexpr int MAX_COLUMN_HEIGHT = 230;

CSize SizeOf(const Line& line)
{
    CSize size;
    for (const DialogControl& control : line.controls)
        size = {std::max(size.cx, control.x + control.width), std::max(size.cy, control.y + control.height)};
    return size;
}

int LabelWidthOf(const Line& line)
{
    return line.label.empty() ? 0 : TextWidthInUnits(line.label) + GAP;
}

// Adds the label and the controls of `cell` to `line`: the label at `labelX`, the controls from `x` on.
void PlaceCell(Line& line, const Line& cell, int labelX, int x)
{
    if (!cell.label.empty())
        line.controls.push_back(
            {.text = cell.label, .x = labelX, .width = x - labelX, .height = CFieldEditor::ROW_HEIGHT});
    for (DialogControl control : cell.controls) {
        control.x += x;
        control.height = std::max(control.height, CFieldEditor::ROW_HEIGHT);
        line.controls.push_back(control);
    }
}

// Makes one line of each row of cells, with the cells of all rows aligned in columns.
std::vector<Line> JoinCells(const std::vector<std::vector<Line>>& rows)
{
    std::vector<Line> lines;
    std::size_t columns = 0;
    for (const std::vector<Line>& cells : rows) {
        lines.push_back(cells.front());
        columns = std::max(columns, cells.size());
        for (DialogControl& control : lines.back().controls)
            if (cells.size() > 1)
                control.height = std::max(control.height, CFieldEditor::ROW_HEIGHT);
    }
    for (std::size_t column = 1; column < columns; ++column) {
        int left = 0, labelWidth = 0;
        for (std::size_t row = 0; row < rows.size(); ++row) {
            if (column < rows[row].size()) {
                const Line& cell = rows[row][column];
                left = std::max(left, SizeOf(lines[row]).cx + (cell.label.empty() ? GAP : 2 * GAP));
                labelWidth = std::max(labelWidth, LabelWidthOf(cell));
            }
        }
        for (std::size_t row = 0; row < rows.size(); ++row)
            if (column < rows[row].size())
                PlaceCell(lines[row], rows[row][column], left, left + labelWidth);
    }
    return lines;
}

// Adds the lines to the right of what the template holds so far, with their labels left-aligned.
void AppendColumn(DialogTemplate& layout, std::span<const Line> lines)
{
    int labelWidth = 0;
    for (const Line& line : lines)
        labelWidth = std::max(labelWidth, LabelWidthOf(line));

    const int left = layout.width + EDGE;
    int y = EDGE;
    for (const Line& line : lines) {
        const int x = line.label.empty() ? left : left + labelWidth;
        if (!line.label.empty())
            layout.controls.push_back(
                {.text = line.label, .x = left, .y = y, .width = labelWidth, .height = CFieldEditor::ROW_HEIGHT});
        for (DialogControl control : line.controls) {
            control.x += x;
            control.y += y;
            layout.controls.push_back(control);
        }
        y += SizeOf(line).cy + GAP;
        layout.width = std::max(layout.width, x + SizeOf(line).cx + EDGE);
    }
    layout.height = std::max(layout.height, y - GAP + EDGE);
}

// Makes the dialog template of the page from its lines. A long page gets two columns of about the same height.
DialogTemplate LayOut(std::span<const Line> lines)
{
    std::vector<int> bottoms;
    for (const Line& line : lines)
        bottoms.push_back((bottoms.empty() ? 0 : bottoms.back()) + SizeOf(line).cy + GAP);
    std::size_t inFirstColumn = lines.size();
    if (!lines.empty() && bottoms.back() > MAX_COLUMN_HEIGHT)
        inFirstColumn = std::ranges::lower_bound(bottoms, bottoms.back() / 2) - bottoms.begin() + 1;

    DialogTemplate layout;
    AppendColumn(layout, lines.first(inFirstColumn));
    AppendColumn(layout, lines.subspan(inFirstColumn));
    return layout;
}

class CFieldsPage : public CModePropertyPage {
public:
    explicit CFieldsPage(SettingsPage description)
        : CModePropertyPage(0, description.captionId)
        , m_fields(std::move(description.fields))
    {
    }

    BOOL ApplyPage() override
    {
        return std::ranges::all_of(m_editors, [](const auto& editor) { return editor->Finish(); });
    }

    void RefreshControls() override
    {
        const ScopedValue quiet(m_isShowing, true);
        for (const auto& editor : m_editors)
            editor->Show();
        UpdateEnabling();
    }

private:
    std::optional<DialogTemplate> GetTemplate() override
    {
        m_editors.clear();
        std::vector<std::vector<Line>> rows;
        for (const SettingField& field : m_fields) {
            const int firstId = FIRST_ID + static_cast<int>(m_editors.size()) * CFieldEditor::MAX_PARTS;
            m_editors.push_back(CFieldEditor::Make({*this, field, GetModeData(), firstId}));
            for (const Line& line : m_editors.back()->Describe()) {
                if (!field.isBeside || rows.empty())
                    rows.emplace_back();
                rows.back().push_back(line);
            }
        }
        return LayOut(JoinCells(rows));
    }

    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override
    {
        const int offset = LOWORD(wParam) - FIRST_ID;
        const int index = offset / CFieldEditor::MAX_PARTS;
        if (offset < 0 || index >= std::ssize(m_editors))
            return CModePropertyPage::OnCommand(wParam, lParam);
        if (m_isShowing || !IsWindowVisible())
            return TRUE;
        m_editors[index]->OnEvent(offset % CFieldEditor::MAX_PARTS, HIWORD(wParam));
        if (m_hWnd && m_fields[index].kind == SettingField::Kind::Button)
            RefreshControls();
        UpdateEnabling();
        return TRUE;
    }

    void UpdateEnabling()
    {
        for (const auto& editor : m_editors)
            editor->UpdateEnabling();
    }

    const std::vector<SettingField> m_fields;
    std::vector<std::unique_ptr<CFieldEditor>> m_editors;  // the editor for each element of m_fields
    bool m_isShowing = false;  // true while the program itself fills the controls, so that nothing is stored then
};

}  // namespace

std::unique_ptr<CModePropertyPage> MakeSettingsPage(SettingsPage description)
{
    return description.makeOwnPage ? description.makeOwnPage() : std::make_unique<CFieldsPage>(std::move(description));
}
