/*
 * Loads, saves and edits the button lists of two tool bars. Editing works on a copy of both bars:
 * each property page refers to one of them, changes it at each click and then refills its two list
 * controls from it. A row number therefore serves directly as an index into the commands behind
 * the list. Nothing is stored while the dialog is open; the caller gets the changed copy on OK and
 * saves it with SaveCustomBars.
 */
#include "frame/main/CustomBars.h"

#include "app/commands/FrameCommands.h"
#include "app/settings/AppIni.h"
#include "frame/main/DeskFile.h"
#include "modules/xml/AttrText.h"
#include "platform/controls/ListCtrl.h"
#include "platform/dialogs/PropertySheet.h"
#include "platform/resources/Resources.h"
#include "platform/settings/RegConfig.h"
#include "platform/windows/SeenPicture.h"

namespace {

constexpr UINT IDD_CUSTOM_BAR = 334;
constexpr UINT IDS_CUSTOMIZE = 36071;  // 自訂工具列
constexpr UINT IDS_SEPARATOR = 36072;  // 分隔
constexpr int IDC_ADD = 1101, IDC_REMOVE = 1102, IDC_MOVE_UP = 1103, IDC_MOVE_DOWN = 1104, IDC_FIRST_TEXT_OPTION = 1196;
constexpr int IDC_OFFERED = 26089, IDC_CHOSEN = 26090;

// The offered list keeps this order. The leading 0 is the separator, and the length also limits
// how many buttons a stored bar may have.
constexpr UINT offeredCommands[] = {
    0,    6001, 6002, 6003, 6004, 6005, 6007, 6008, 6009, 6015, 6016, 6019, 6020, 6101, 6102, 6103,
    6104, 6105, 6106, 6107, 6108, 6109, 6110, 6111, 6112, 6113, 6114, 6115, 6116, 6117, 6118, 6227,
    6228, 6229, 6255, 6484, 6201, 6202, 6203, 6204, 6205, 6206, 6294, 6264, 6265, 6293, 6257, 6258,
    6269, 6259, 6260, 7150, 7151, 7162, 7152, 7153, 7154, 7155, 7156, 7157, 7158, 7159, 7160, 7161,
    7163, 7164, 7165, 7166, 7167, 7168, 7169, 7170, 6208, 6209, 6430, 6431, 5040, 5001, 5011, 5021,
};

// The names that result, CustomBar0 and CustomBar1, must match the section list in DeskFile.cpp,
// or the bars are left out of the desk file.
CString SectionOf(cstr userSection, size_t index)
{
    return GetDeskSection(userSection, fmt::format("CustomBar{}", index));
}

// Returns -1 when no row is selected.
int SelectionOf(const CListCtrl& list)
{
    return list.GetNextItem(-1, LVNI_SELECTED);
}

// Refills the list but keeps its scroll position. `selected` may lie outside the list: -1 selects
// the first row, and 4 in a list that has shrunk to 4 rows selects row 3. For an empty list the
// result is -1, which is why this is not a std::clamp.
void Fill(CListCtrl& list, const std::vector<UINT>& commands, int selected)
{
    const int top = list.GetTopIndex();
    list.DeleteAllItems();
    for (const UINT command : commands) {
        CXTPControlButton button;
        button.SetID(command != 0 ? command : IDS_SEPARATOR);
        list.SetItemIcon(list.InsertItem(list.GetItemCount(), StripMnemonics(button.GetTooltip())), command);
    }
    list.SetTopIndex(top);
    list.SelectItem(std::min(std::max(selected, 0), list.GetItemCount() - 1));
}

class CToolBarCustomizePage : public CPropertyPage {
public:
    CToolBarCustomizePage(CustomBar& bar, UINT titleId)
        : CPropertyPage(IDD_CUSTOM_BAR, titleId)
        , m_bar(bar)
    {
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;

    void OnAdd();
    void OnRemove();
    void OnMove(UINT id);
    void UpdateButtons();

    std::vector<UINT> GetUnused() const;
    void Show(int selectedOnBar);

    CustomBar& m_bar;
    CListCtrl m_offered, m_chosen;
    CRowRemovals m_removals;
};

const MessageMap CToolBarCustomizePage::s_messages{
    &CPropertyPage::s_messages,
    {
        {Command{IDC_ADD}, &CToolBarCustomizePage::OnAdd},
        {Notification{NM_DBLCLK, IDC_OFFERED}, &CToolBarCustomizePage::OnAdd},
        {Command{IDC_REMOVE}, &CToolBarCustomizePage::OnRemove},
        {Command{IDC_MOVE_UP, IDC_MOVE_DOWN}, &CToolBarCustomizePage::OnMove},
        {Notification{LVN_ITEMCHANGED, IDC_OFFERED, IDC_CHOSEN}, &CToolBarCustomizePage::UpdateButtons},
    }};

BOOL CToolBarCustomizePage::OnInitDialog()
{
    // The base class runs DoDataExchange, which attaches both list controls, so Show has to come
    // after it.
    CPropertyPage::OnInitDialog();
    Show(0);
    return TRUE;
}

void CToolBarCustomizePage::DoDataExchange(CDataExchange* exchange)
{
    // The exchange runs in both directions through this int, so the enum values must follow the
    // order of the radio buttons.
    int text = static_cast<int>(m_bar.text);
    DDX_Control(exchange, IDC_OFFERED, m_offered);
    DDX_Control(exchange, IDC_CHOSEN, m_chosen);
    DDX_Radio(exchange, IDC_FIRST_TEXT_OPTION, text);
    m_bar.text = static_cast<CVELToolBar::TextOption>(text);
}

void CToolBarCustomizePage::OnAdd()
{
    // A double click on the empty part of the list gets here without a selection, although the
    // button is disabled then.
    if (SelectionOf(m_offered) < 0)
        return;
    // The new button goes behind the selected one, or to the end if none is selected. Show then
    // selects it, so that several additions in a row keep their order.
    const int place = SelectionOf(m_chosen) < 0 ? m_chosen.GetItemCount() : SelectionOf(m_chosen) + 1;
    m_bar.commands.insert(m_bar.commands.begin() + place, GetUnused()[SelectionOf(m_offered)]);
    Show(place);
}

void CToolBarCustomizePage::OnRemove()
{
    if (!m_removals.Begin())
        return;
    m_bar.commands.erase(m_bar.commands.begin() + SelectionOf(m_chosen));
    // The control still has its old rows here, so this is the row just removed, and the button
    // that moved up into its place gets selected.
    Show(SelectionOf(m_chosen));
}

void CToolBarCustomizePage::OnMove(UINT id)
{
    // There is no range check: this relies on UpdateButtons, which enables moving up from row 1 on
    // and moving down above the last row.
    const int from = SelectionOf(m_chosen), to = from + (id == IDC_MOVE_UP ? -1 : 1);
    std::swap(m_bar.commands[from], m_bar.commands[to]);
    Show(to);
}

void CToolBarCustomizePage::UpdateButtons()
{
    const int chosen = SelectionOf(m_chosen);
    EnableDlgItem(IDC_ADD, SelectionOf(m_offered) >= 0);
    EnableDlgItem(IDC_REMOVE, chosen >= 0);
    EnableDlgItem(IDC_MOVE_UP, chosen > 0);
    EnableDlgItem(IDC_MOVE_DOWN, chosen >= 0 && chosen + 1 < m_chosen.GetItemCount());
}

// Looks at this page's bar only, so the other bar may hold the same command. The result must match
// the rows on show, since OnAdd uses a row number as an index into it.
std::vector<UINT> CToolBarCustomizePage::GetUnused() const
{
    std::vector<UINT> unused;
    std::ranges::copy_if(offeredCommands, std::back_inserter(unused), [&](UINT command) {
        const bool isUseful = command != FrameCommand::UpdateHongKong || GetAppIni().holdsBackHongKong;
        // The separator stays on offer however often it is used.
        return command == 0 || (isUseful && std::ranges::count(m_bar.commands, command) == 0);
    });
    return unused;
}

void CToolBarCustomizePage::Show(int selectedOnBar)
{
    // Keeping the row number selects the command that follows the one just added.
    Fill(m_offered, GetUnused(), SelectionOf(m_offered));
    Fill(m_chosen, m_bar.commands, selectedOnBar);
    UpdateButtons();
}

}  // namespace

CustomBars LoadCustomBars(const CRegConfig& frameReg, cstr userSection)
{
    CustomBars bars;
    for (size_t index = 0; index < bars.size(); ++index) {
        const CString section = SectionOf(userSection, index);
        CUIntArray2 commands;
        commands.FromString(frameReg.Load(section, "Data", ""));
        // Imported settings can name any number of buttons, and the window would do nothing but update them.
        commands.resize(std::min(commands.size(), 2 * std::size(offeredCommands)));
        // A stored number outside the enum is moved to the nearest valid one: 9 becomes Below.
        const int text =
            std::clamp(frameReg.Load(section, "TextOpt", 0), 0, static_cast<int>(CVELToolBar::TextOption::Below));
        bars[index] = {{commands.begin(), commands.end()}, static_cast<CVELToolBar::TextOption>(text)};
    }
    return bars;
}

void SaveCustomBars(const CRegConfig& frameReg, cstr userSection, const CustomBars& bars)
{
    for (size_t index = 0; index < bars.size(); ++index) {
        const CString section = SectionOf(userSection, index);
        frameReg.Save(section, "Data",
                      CUIntArray2(bars[index].commands.begin(), bars[index].commands.end()).ToString());
        frameReg.Save(section, "TextOpt", static_cast<int>(bars[index].text));
    }
}

std::optional<CustomBars> EditCustomBars(CWnd* owner, CustomBars bars)
{
    // Both pages hold references into `bars`, this function's own copy, so cancelling needs no
    // undo: the copy is dropped.
    CToolBarCustomizePage first(bars[0], CustomBar::FIRST_ID), second(bars[1], CustomBar::FIRST_ID + 1);
    CPropertySheet sheet(IDS_CUSTOMIZE, owner);
    sheet.AddPage(&first);
    sheet.AddPage(&second);
    return sheet.DoModal() == IDOK ? std::optional(bars) : std::nullopt;
}
