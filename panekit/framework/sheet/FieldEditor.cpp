/*
 * Turns the fields of a settings page into dialog controls and carries values between these and
 * the settings object. Make picks an editor by the field's kind, and Describe supplies the
 * controls for the page's template. Describe runs before the window exists, so it must not call
 * Part. Later Show fills the controls, OnEvent stores changes, and Finish can hold the page back
 * if an entry is unusable. Values are read with field.get and written with field.set on each use,
 * so the settings object holds the current value and the editors keep no copy.
 */
#include "panekit/framework/sheet/FieldEditor.h"

#include "app/StockMgrUtil.h"
#include "app/symbols/SymbolText.h"
#include "market/StockList.h"
#include "market/choosers/SearchSymbol.h"
#include "modules/common/Messages.h"
#include "modules/lists/editors/ListEditors.h"
#include "panekit/framework/sheet/NumberEntry.h"
#include "platform/controls/Button.h"
#include "platform/controls/CheckListBox.h"
#include "platform/controls/ComboBox.h"
#include "platform/drawing/FontFaces.h"
#include "platform/drawing/Theme.h"
#include "ui/widgets/VELSpinBox.h"

namespace {

constexpr UINT IDS_FONT_SIZE = 21600;   // 字型大小
constexpr UINT IDS_POINTS = 44194;      // %d點
constexpr UINT IDS_TEXT_FACE = 21601;   // 文字字型
constexpr UINT IDS_DIGIT_FACE = 21602;  // 數字字型
constexpr UINT IDS_DEFAULT = 21603;     // 預設
constexpr UINT IDS_CHOOSE = 21604;      // 設定...
constexpr UINT IDI_SEARCH = 5011;
constexpr UINT IDI_UP = 7165;
constexpr UINT IDI_DOWN = 7166;

// Dialog units
constexpr int VALUE_WIDTH = 110;
constexpr int NUMBER_WIDTH = 40;
constexpr int NARROW_NUMBER_WIDTH = 26;
constexpr int SPIN_WIDTH = 10;
constexpr int MARK_WIDTH = 16;
constexpr int MARK_HEIGHT = 11;
constexpr int BUTTON_PADDING = 16;
constexpr int LIST_HEIGHT = 90;

DialogControl WithFlag(DialogControl control, ControlFlag flag)
{
    control.flags |= static_cast<UINT>(flag);
    return control;
}

class CCheckEditor : public CFieldEditor {
public:
    using CFieldEditor::CFieldEditor;

    std::vector<Line> Describe() const override
    {
        // The box carries the label as its own text, so the line's label stays empty and takes no
        // label column.
        DialogControl box =
            MakePart(0, ControlKind::CheckBox, 0, TextWidthInUnits(GetLabel()) + MARK_WIDTH, GetLabel());
        box.height = MARK_HEIGHT;
        return {{"", {box}}};
    }
    void Show() override { Part<CButton>(0).SetCheck(Get<int>() != 0); }
    void OnEvent(int, int) override { Store(Part<CButton>(0).GetCheck()); }
};

class CChoiceEditor : public CFieldEditor {
public:
    using CFieldEditor::CFieldEditor;

    std::vector<Line> Describe() const override
    {
        Line line{GetLabel(), {}};
        int x = 0;
        // One radio button per item, side by side, with the item's index as part number. If the
        // first text is 20 units wide, its button takes 20 + 16 = 36 and the next starts at 36 + 4
        // = 40.
        for (int part = 0; m_hasRadios && part < std::ssize(m_items); ++part) {
            const int width = TextWidthInUnits(m_items[part].text) + MARK_WIDTH;
            line.controls.push_back(MakePart(part, ControlKind::Radio, x, width, m_items[part].text));
            x += width + GAP;
        }
        if (!m_hasRadios)
            line.controls.push_back(
                MakePart(0, ControlKind::Combo, 0, m_host.field.isBeside ? GetLeastWidth() : VALUE_WIDTH));
        return {line};
    }

    void Show() override
    {
        // A drop-down list can take up items added since the last call. Radio buttons keep the
        // items for which they were created, as their number is fixed by the template.
        if (!m_hasRadios)
            m_items = m_host.field.items();
        const auto found = std::ranges::find(m_items, m_host.field.get(m_host.settings), &ChoiceItem::value);
        // A stored value that is no longer among the items gives -1: no radio button is checked,
        // or the drop-down list shows no selection. The setting itself stays as it is until the
        // user picks something.
        const int chosen = found == m_items.end() ? -1 : static_cast<int>(found - m_items.begin());
        if (m_hasRadios) {
            for (int part = 0; part < std::ssize(m_items); ++part)
                Part<CButton>(part).SetCheck(part == chosen);
            return;
        }
        Part<CComboBox>(0).ResetContent();
        for (const ChoiceItem& item : m_items)
            Part<CComboBox>(0).AddString(item.text);
        Part<CComboBox>(0).SetCurSel(chosen);
    }

    void OnEvent(int part, int event) override
    {
        // Part number and list row both serve as index into m_items, so the controls must stay in
        // the order of the items.
        if (m_hasRadios)
            Store(m_items[part].value);
        else if (event == CBN_SELCHANGE && Part<CComboBox>(0).GetCurSel() >= 0)
            Store(m_items[Part<CComboBox>(0).GetCurSel()].value);
    }

private:
    // Must not exceed MAX_PARTS, since each button uses up one of the field's ids.
    static constexpr std::size_t MAX_RADIOS = 3;

    int GetLeastWidth() const
    {
        int width = 0;
        for (const ChoiceItem& item : m_items)
            width = std::max(width, TextWidthInUnits(item.text));
        return width + MARK_WIDTH + GAP;
    }

    // Must be declared before m_hasRadios, whose initializer reads it.
    ChoiceItems m_items = m_host.field.items();
    // Radio buttons are used only if the values are numbers. Other values name the user's own items, which may grow in
    // number.
    bool m_hasRadios = !m_host.field.isBeside && !m_items.empty() && m_items.size() <= MAX_RADIOS
                       && std::holds_alternative<int>(m_items[0].value);
};

class CNumberEditor : public CFieldEditor {
public:
    using CFieldEditor::CFieldEditor;

    std::vector<Line> Describe() const override
    {
        const int width = m_host.field.isBeside ? NARROW_NUMBER_WIDTH : NUMBER_WIDTH;
        return {{GetLabel(),
                 {MakePart(EDIT, ControlKind::Edit, 0, width), MakePart(SPIN, ControlKind::Spin, width, SPIN_WIDTH)}}};
    }

    void Show() override
    {
        const int number = Get<int>();
        // Show runs again at every refresh of the page, but the control may be subclassed only
        // once.
        if (!m_spin.GetSafeHwnd())
            m_spin.SubclassWindow(Part<CWnd>(SPIN).GetSafeHwnd());
        m_entry.Show(m_spin, number);
    }

    void OnEvent(int /*part*/, int event) override
    {
        // Text that can't be read as a number is not stored, so while the user is typing the
        // settings keep the last valid number. Finish deals with what is left in the box at the
        // end.
        if (const std::optional<int> number = ReadEntry(); number && event == EN_CHANGE)
            Store(*number);
    }

    bool Finish() override
    {
        CEdit& edit = Part<CEdit>(EDIT);
        // Unreadable text passes if the control is disabled, or if it is just what the stored
        // number looks like. Thus a stored number that ReadEntry rejects doesn't block the page as
        // long as the user leaves it alone.
        if (!edit.IsWindowEnabled() || ReadEntry() || edit.GetWindowText() == m_entry.TextOf(Get<int>()))
            return true;
        m_entry.Refuse(m_host.page, edit.GetDlgCtrlID());
        return false;
    }

private:
    enum { EDIT, SPIN };

    std::optional<int> ReadEntry() const { return m_entry.Read(Part<CEdit>(EDIT).GetWindowText()); }

    // Cuts the field's limits to what an int can hold: a maximum of 3,000,000,000 becomes
    // 2,147,483,647. Without this the casts could turn a wide limit into a wrong one.
    const NumberEntry m_entry{static_cast<int>(std::max<std::int64_t>(m_host.field.range.min, INT32_MIN)),
                              static_cast<int>(std::min<std::int64_t>(m_host.field.range.max, INT32_MAX)),
                              m_host.field.decimals};
    CVELSpinBox m_spin;
};

class CTextEditor : public CFieldEditor {
public:
    using CFieldEditor::CFieldEditor;

    std::vector<Line> Describe() const override
    {
        const DialogControl edit = MakePart(0, ControlKind::Edit, 0, VALUE_WIDTH);
        // A field without a setter is for display only; OnEvent checks the same condition, because
        // Store would call the missing setter.
        return {{GetLabel(), {m_host.field.set ? edit : WithFlag(edit, ControlFlag::ReadOnly)}}};
    }
    void Show() override { Part<CEdit>(0).SetWindowText(Get<CString>()); }
    void OnEvent(int /*part*/, int event) override
    {
        if (event == EN_CHANGE && m_host.field.set)
            Store(Part<CEdit>(0).GetWindowText());
    }
};

class CSymbolEditor : public CFieldEditor {
public:
    using CFieldEditor::CFieldEditor;

    std::vector<Line> Describe() const override
    {
        DialogControl search = MakePart(SEARCH, ControlKind::Button, VALUE_WIDTH + GAP, ROW_HEIGHT);
        search.picture = IDI_SEARCH;
        return {{GetLabel(), {MakePart(EDIT, ControlKind::Edit, 0, VALUE_WIDTH), search}}};
    }

    void Show() override { Part<CEdit>(EDIT).SetWindowText(GetStoredText()); }

    void OnEvent(int part, int /*event*/) override
    {
        // Typing alone stores nothing; the text is resolved by the search button or by Finish. An
        // untouched box holds display text, so the dialog gets the stored id instead.
        if (part == SEARCH)
            Take(AskForSymbol(&m_host.page, IsUntouched() ? Get<CString>() : GetEntry()));
    }

    bool Finish() override
    {
        // An empty box passes too and leaves the stored symbol in place. Other new text must lead
        // to a symbol; if the search returns none, the page is held back.
        return IsUntouched() || GetEntry().empty() || Take(SearchSymbol(&m_host.page, GetEntry()));
    }

private:
    enum { EDIT, SEARCH };

    // Falls back to the bare id if there is no display text for the symbol.
    CString GetStoredText() const { return GetSymbolInfoText(Get<CString>()).value_or(Get<CString>()); }
    CString GetEntry() const { return Trimmed(Part<CEdit>(EDIT).GetWindowText()); }
    bool IsUntouched() const { return GetEntry() == GetStoredText(); }

    // Without an id, both the setting and the user's text stay. With one, Show replaces the text
    // by that of the stored symbol, so that IsUntouched holds again and Finish doesn't search a
    // second time.
    bool Take(const std::optional<CString>& id)
    {
        if (id) {
            Store(*id);
            Show();
        }
        return id.has_value();
    }
};

class CListEditor : public CFieldEditor {
public:
    using CFieldEditor::CFieldEditor;

    std::vector<Line> Describe() const override
    {
        const CString choose = LoadString(IDS_CHOOSE);
        return {{GetLabel(),
                 {WithFlag(MakePart(NAME, ControlKind::Edit, 0, VALUE_WIDTH), ControlFlag::ReadOnly),
                  MakePart(CHOOSE, ControlKind::Button, VALUE_WIDTH + GAP, TextWidthInUnits(choose) + BUTTON_PADDING,
                           choose)}}};
    }

    void Show() override
    {
        CListID id = Get<CListID>();
        // The name stays empty if there is no stock manager or the list can't be made.
        const auto list = GetStockMgr() ? GetStockMgr()->CreateStockList(id) : nullptr;
        Part<CEdit>(NAME).SetWindowText(list ? list->GetName() : CString());
    }

    void OnEvent(int part, int /*event*/) override
    {
        // A local copy, so that a cancelled selection leaves the setting alone.
        CListID id = Get<CListID>();
        if (part == CHOOSE && GetStockMgr() && DoSelectUI(GetStockMgr()->GetSymbolListMgr(), &m_host.page, id)) {
            Store(id);
            Show();
        }
    }

private:
    enum { NAME, CHOOSE };
};

class COrderedEditor : public CFieldEditor {
public:
    using CFieldEditor::CFieldEditor;

    std::vector<Line> Describe() const override
    {
        // At least the usual width: a text of 70 units needs 70 + 32 = 102 and leaves it at 110,
        // one of 90 widens it to 122.
        int width = VALUE_WIDTH;
        for (const ChoiceItem& item : m_host.field.items())
            // room for the check mark and the scroll bar
            width = std::max(width, TextWidthInUnits(item.text) + 2 * MARK_WIDTH);
        DialogControl list = MakePart(LIST, ControlKind::CheckList, 0, width);
        DialogControl up = MakePart(UP, ControlKind::Button, width + GAP, ROW_HEIGHT);
        DialogControl down = MakePart(DOWN, ControlKind::Button, width + GAP, ROW_HEIGHT);
        list.height = LIST_HEIGHT;
        up.picture = IDI_UP;
        down.picture = IDI_DOWN;
        down.y = ROW_HEIGHT + GAP;
        return {{GetLabel(), {list, up, down}}};
    }

    void Show() override
    {
        const auto [order, ticked] = Get<OrderedChoice>();
        ChoiceItems items = m_host.field.items();
        // Sorts by position in the stored order. Items missing there all compare as its end, so
        // they come last, and the stable sort keeps them in the field's sequence. With items 1, 2,
        // 3, 4 and the order 3, 1 the rows become 3, 1, 2, 4.
        std::ranges::stable_sort(items, {}, [&order = order](const ChoiceItem& item) {
            return std::ranges::find(order, std::get<int>(item.value));
        });
        List().ResetContent();
        for (const ChoiceItem& item : items) {
            const int number = std::get<int>(item.value);
            // An empty `ticked` means that everything is ticked.
            Insert(-1, item.text, number, ticked.empty() || std::ranges::count(ticked, number) > 0);
        }
    }

    void OnEvent(int part, int event) override
    {
        // Unticking the last ticked row is undone at once, because an empty `ticked` would come
        // back from Show as all rows ticked. Events of the list other than a changed check mark,
        // such as a new selection, store nothing.
        if (part != LIST)
            Move(part == UP ? -1 : 1);
        else if (event != CLBN_CHKCHANGE)
            return;
        else if (ReadRows().ticked.empty())
            List().SetCheck(List().GetCurSel(), BST_CHECKED);
        Store(ReadRows());
    }

private:
    enum { LIST, UP, DOWN };

    CCheckListBox& List() const { return Part<CCheckListBox>(LIST); }

    // An index of -1 appends. The item's number travels as item data, since after sorting and
    // moving a row's index no longer tells which item it is.
    void Insert(int index, cstr text, DWORD_PTR number, int check)
    {
        const int row = List().InsertString(index, text);
        List().SetItemData(row, number);
        List().SetCheck(row, check);
    }

    void Move(int step)
    {
        const int from = List().GetCurSel();
        if (from < 0 || from + step < 0 || from + step >= List().GetCount())
            return;
        // Everything must be read before DeleteString, which discards the row's data and check
        // mark.
        const auto [text, number, check] =
            std::tuple(List().GetText(from), List().GetItemData(from), List().GetCheck(from));
        List().DeleteString(from);
        // The index is right in both directions although the row has been removed. Moving B down
        // in A, B, C leaves A, C, and inserting at 1 + 1 = 2 gives A, C, B; moving it up inserts
        // at 0 and gives B, A, C.
        Insert(from + step, text, number, check);
        List().SetCurSel(from + step);
    }

    // `order` gets all rows from top to bottom, `ticked` the checked ones in the same sequence.
    // Rows 3, 1, 2 with 1 unticked give the order 3, 1, 2 and ticked 3, 2.
    OrderedChoice ReadRows() const
    {
        OrderedChoice choice;
        for (int row = 0; row < List().GetCount(); ++row) {
            choice.order.push_back(static_cast<int>(List().GetItemData(row)));
            if (List().GetCheck(row))
                choice.ticked.push_back(choice.order.back());
        }
        return choice;
    }
};

// Three drop-down lists: font size, text font, digit font. The first entry of each stands for the user's default.
class CFontEditor : public CFieldEditor {
public:
    using CFieldEditor::CFieldEditor;

    std::vector<Line> Describe() const override
    {
        return {{LoadString(IDS_FONT_SIZE), {MakePart(SIZE, ControlKind::Combo, 0, NUMBER_WIDTH + SPIN_WIDTH)}},
                {LoadString(IDS_TEXT_FACE), {MakePart(TEXT_FACE, ControlKind::Combo, 0, VALUE_WIDTH)}},
                {LoadString(IDS_DIGIT_FACE), {MakePart(DIGIT_FACE, ControlKind::Combo, 0, VALUE_WIDTH)}}};
    }

    void Show() override
    {
        const auto font = Get<CFontSize>();
        std::vector<CString> sizes;
        for (const int size : CFontMgr2::SIZES)
            sizes.push_back(Format(LoadString(IDS_POINTS), size));
        Fill(SIZE, sizes, Format(LoadString(IDS_POINTS), font.GetOwnSize()));
        Fill(TEXT_FACE, ListFontFaces(), font.GetTextFace());
        Fill(DIGIT_FACE, ListFontFaces(), font.GetDigitFace());
    }

    void OnEvent(int part, int event) override
    {
        const int chosen = Part<CComboBox>(part).GetCurSel();
        if (event != CBN_SELCHANGE || chosen < 0)
            return;
        // Starts from the stored font, so that changing one of the three lists keeps the other two
        // choices.
        auto font = Get<CFontSize>();
        const CString face = chosen == 0 ? CString() : Part<CComboBox>(part).GetLBText(chosen);
        // Row 0 is the default entry, stored as size 0 or as an empty face name. The sizes follow
        // it, hence the shift by one: row 3 means SIZES[2]. Show must therefore list them in the
        // order of SIZES.
        if (part == SIZE)
            font.SetSize(chosen == 0 ? 0 : CFontMgr2::SIZES[chosen - 1]);
        else if (part == TEXT_FACE)
            font.SetTextFace(face);
        else
            font.SetDigitFace(face);
        Store(font);
    }

private:
    enum { SIZE, TEXT_FACE, DIGIT_FACE };

    void Fill(int part, const std::vector<CString>& entries, cstr chosen)
    {
        CComboBox& combo = Part<CComboBox>(part);
        combo.ResetContent();
        combo.AddString(LoadString(IDS_DEFAULT));
        for (cstr entry : entries)
            combo.AddString(entry);
        // FindStringExact returns -1 if the text is not listed, for instance a font that is not
        // installed; the list then shows the default entry. The setting is not changed by that.
        combo.SetCurSel(std::max(combo.FindStringExact(-1, chosen), 0));
    }
};

class CButtonEditor : public CFieldEditor {
public:
    using CFieldEditor::CFieldEditor;

    std::vector<Line> Describe() const override
    {
        return {{"", {MakePart(0, ControlKind::Button, 0, TextWidthInUnits(GetLabel()) + BUTTON_PADDING, GetLabel())}}};
    }
    void Show() override {}
    // `press` works on the settings directly and may change other fields. The page therefore shows
    // all its editors anew after a button event, if its window still exists.
    void OnEvent(int, int) override { m_host.field.press(m_host.page, m_host.settings); }
};

}  // namespace

// The editor copies `host`, but that holds references: the page, the field and the settings must
// outlive the editor.
std::unique_ptr<CFieldEditor> CFieldEditor::Make(const Host& host)
{
    using enum SettingField::Kind;
    switch (host.field.kind) {
    case Check: return std::make_unique<CCheckEditor>(host);
    case Choice: return std::make_unique<CChoiceEditor>(host);
    case Number: return std::make_unique<CNumberEditor>(host);
    case Text: return std::make_unique<CTextEditor>(host);
    case Symbol: return std::make_unique<CSymbolEditor>(host);
    case List: return std::make_unique<CListEditor>(host);
    case Ordered: return std::make_unique<COrderedEditor>(host);
    case Font: return std::make_unique<CFontEditor>(host);
    case Button: break;
    }
    // Outside the switch, so that every path returns an editor. A kind without a case of its own
    // would also end up as a button.
    return std::make_unique<CButtonEditor>(host);
}

void CFieldEditor::UpdateEnabling()
{
    // The condition may depend on other fields, so the page calls this for all editors after each
    // event it passes on, not just for the one that changed.
    const bool isEnabled = !m_host.field.isEnabled || m_host.field.isEnabled(m_host.settings);
    // Covers all ids reserved for the field, since an editor doesn't record how many parts it
    // made.
    for (int part = 0; part < MAX_PARTS; ++part)
        m_host.page.EnableDlgItem(m_host.firstId + part, isEnabled);
}

// Ids are what ties a control to its editor. With the page's first id 1000, the third editor
// starts at 1000 + 2 * 8 = 1016 and its part 1 is 1017; the page gets back editor 17 / 8 = 2 and
// part 17 % 8 = 1. A part number of MAX_PARTS or more would reach the next editor.
DialogControl CFieldEditor::MakePart(int part, ControlKind kind, int x, int width, cstr text) const
{
    const DialogControl control{.kind = kind,
                                .id = static_cast<UINT>(m_host.firstId + part),
                                .text = text,
                                .x = x,
                                .width = width,
                                .height = ROW_HEIGHT};
    // The group flag on part 0 keeps the radio buttons of one field apart from those of the field
    // before it.
    return part == 0 ? WithFlag(control, ControlFlag::StartsGroup) : control;
}

CString CFieldEditor::GetLabel() const
{
    // Without a label id the text is empty, and the page then reserves no room for a label.
    return m_host.field.labelId ? LoadString(m_host.field.labelId) : CString();
}

int TextWidthInUnits(cstr text)
{
    // The extra unit makes up for what the division cuts off, so that the text is not clipped. At
    // 2 pixels per unit, 45 pixels give 22 + 1 = 23 units.
    return GetThemeFont().GetTextWidth(text) / pixelsPerDialogUnit + 1;
}
