// The one page class for all described pages: it lays the fields out and leads events to their editors.
#include "panes/framework/sheet/FieldEditor.h"
#include "panes/framework/sheet/ModePropertySheet.h"
#include "platform/core/ScopeExit.h"
#include "platform/resources/Resources.h"

namespace {

using Line = CFieldEditor::Line;

// Each field owns a block of MAX_PARTS ids from here on, in the order of the fields. OnCommand
// divides by the same number to find the editor again.
constexpr int FIRST_ID = 1000;

// Dialog units
constexpr int EDGE = 8;
constexpr int GAP = CFieldEditor::GAP;
constexpr int MAX_COLUMN_HEIGHT = 230;

// The size reaches from the origin of the line to the farthest right and bottom edges, so it
// includes the space before the first control.
CSize SizeOf(const Line& line)
{
    CSize size;
    for (const DialogControl& control : line.controls)
        size = {std::max(size.cx, control.x + control.width), std::max(size.cy, control.y + control.height)};
    return size;
}

void AppendToLine(Line& line, DialogControl control)
{
    // Only x changes. The control keeps the y that its own editor gave it.
    control.x = SizeOf(line).cx + GAP;
    line.controls.push_back(control);
}

// Right of what the template holds so far, with the labels flush.
void AppendColumn(DialogTemplate& layout, std::span<const Line> lines)
{
    int labelWidth = 0;
    // Lines without a label do not widen the label column, and their controls start at its left
    // edge instead of behind it.
    for (const Line& line : lines)
        labelWidth = std::max(labelWidth, line.label.empty() ? 0 : TextWidthInUnits(line.label) + GAP);

    // After a first column, the width already ends with an EDGE, so two columns lie 2 * EDGE = 16
    // units apart.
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
    // The loop leaves a GAP below the last line, which gives way to the EDGE here. The maximum
    // keeps the height of a longer first column.
    layout.height = std::max(layout.height, y - GAP + EDGE);
}

// A long page gets two columns of about the same height.
DialogTemplate LayOut(std::span<const Line> lines)
{
    std::vector<int> bottoms;
    for (const Line& line : lines)
        bottoms.push_back((bottoms.empty() ? 0 : bottoms.back()) + SizeOf(line).cy + GAP);
    std::size_t inFirstColumn = lines.size();
    // The bottoms rise, so a binary search finds the line that reaches half of the height, and
    // that line still goes into the first column. With bottoms of 60, 120, 180 and 240, the total
    // exceeds 230, the half is 120, and two lines go into each column.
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
        // Stops at the first editor that cannot finish, so the editors after it are not asked and
        // the page is not applied.
        return std::ranges::all_of(m_editors, [](const auto& editor) { return editor->Finish(); });
    }

    void RefreshControls() override
    {
        // Filling the controls sends the same notifications as typing does. OnCommand drops them
        // while this is set, or they would count as input by the user.
        const ScopedValue quiet(m_isShowing, true);
        for (const auto& editor : m_editors)
            editor->Show();
        UpdateEnabling();
    }

private:
    std::optional<DialogTemplate> GetTemplate() override
    {
        // Making the template also makes the editors. They start anew each time, so that the place
        // of an editor, its block of ids and its place in m_fields stay the same number.
        m_editors.clear();
        std::vector<Line> lines;
        for (const SettingField& field : m_fields) {
            const int firstId = FIRST_ID + static_cast<int>(m_editors.size()) * CFieldEditor::MAX_PARTS;
            m_editors.push_back(CFieldEditor::Make({*this, field, GetModeData(), firstId}));
            const std::vector<Line> own = m_editors.back()->Describe();
            // A button joins the end of the line before it, and only its first control is taken.
            // As the first field of a page it has no such line and gets its own.
            if (field.kind == SettingField::Kind::Button && !lines.empty())
                AppendToLine(lines.back(), own.front().controls.front());
            else
                lines.insert(lines.end(), own.begin(), own.end());
        }
        return LayOut(lines);
    }

    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override
    {
        const int offset = LOWORD(wParam) - FIRST_ID;
        const int index = offset / CFieldEditor::MAX_PARTS;
        // Other commands, such as those of the dialog's own buttons, go to the base class. The
        // offset needs its own test, because a small negative one divides to index 0.
        if (offset < 0 || index >= std::ssize(m_editors))
            return CModePropertyPage::OnCommand(wParam, lParam);
        // Notifications also come while the page is being filled or is not yet visible. They are
        // swallowed here, because they are no input.
        if (m_isShowing || !IsWindowVisible())
            return TRUE;
        m_editors[index]->OnEvent(offset % CFieldEditor::MAX_PARTS, HIWORD(wParam));
        // The event may have closed the page, so the window is checked first. A button can change
        // more than its own field, so all editors show their values again.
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
    std::vector<std::unique_ptr<CFieldEditor>> m_editors;  // one a field
    bool m_isShowing = false;                              // the controls change, but not by the user
};

}  // namespace

std::unique_ptr<CModePropertyPage> MakeSettingsPage(SettingsPage description)
{
    // A description that brings its own page wins, and its fields are then not used.
    return description.makeOwnPage ? description.makeOwnPage() : std::make_unique<CFieldsPage>(std::move(description));
}
