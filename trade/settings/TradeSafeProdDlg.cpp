/*
 * Lets the user edit two lists of quote ids, working on the dialog's own copy of them. The control
 * ids follow the order of the lists, so the same methods serve both lists and take the list as a
 * parameter. Typed text becomes an id in Resolve, Add checks and stores that id, and ShowLists
 * refills both boxes after a change. The caller reads the result with GetLists once the dialog has
 * closed, and has to ignore it if the user cancelled.
 */
#include "trade/settings/TradeSafeProdDlg.h"

#include "app/symbols/SymbolText.h"
#include "market/choosers/SearchSymbol.h"
#include "modules/common/Messages.h"
#include "modules/quotes/Directory.h"
#include "platform/controls/Edit.h"
#include "platform/controls/ListBox.h"

namespace {

constexpr UINT IDD_SAFETY_SYMBOLS = 25182;
constexpr UINT IDS_TOO_MANY = 62701;       // 商品數量超過上限
constexpr UINT IDS_ALREADY_THERE = 62702;  // 商品已存在
constexpr UINT IDS_NOT_A_STOCK = 62890;    // 請選擇上市/櫃商品
constexpr UINT IDS_NOT_TRADABLE = 62891;   // 請選擇可交易商品

constexpr UINT IDC_FIRST_BUTTON = 1101, IDC_LAST_BUTTON = 1106;  // search, add, remove; for each list
constexpr int IDC_FIRST_FIELD = 1121, IDC_FIRST_LIST = 26089;
enum Button { SearchButton, AddButton, RemoveButton, ButtonsOfList };

constexpr std::size_t mostSymbols = 20;

UINT FindProblem(cstr id, const std::vector<CString>& list)
{
    // An unknown id gets the same text as a product that is not a stock. The first problem found
    // is the one reported.
    const SharedAttr attr = NyDGetBaseAttr(id);
    if (!attr || attr->type != SymbolType::Stock)
        return IDS_NOT_A_STOCK;
    if (NyDGetTradeID(id).empty())
        return IDS_NOT_TRADABLE;
    return std::ranges::count(list, id) > 0 ? IDS_ALREADY_THERE : 0;
}

}  // namespace

const MessageMap CTradeSafeProdDlg::s_messages{
    &CDialog::s_messages,
    {
        {Command{IDC_FIRST_BUTTON, IDC_LAST_BUTTON}, &CTradeSafeProdDlg::OnButton},
    }};

CTradeSafeProdDlg::CTradeSafeProdDlg(CWnd& owner, Lists lists)
    : CDialog(IDD_SAFETY_SYMBOLS, &owner)
    , m_lists(std::move(lists))
{
}

BOOL CTradeSafeProdDlg::PreTranslateMessage(MSG* message)
{
    for (const List list : {Excluded, Only}) {
        CWnd* field = GetDlgItem(IDC_FIRST_FIELD + list);
        // Enter in a field looks up the typed text. Returning TRUE keeps it from pressing OK as
        // well, which would close the dialog.
        if (message->message == WM_KEYDOWN && message->wParam == VK_RETURN && message->hwnd == HandleOf(field)) {
            if (!Resolve(list))
                GotoDlgCtrl(field);
            return TRUE;
        }
    }
    return CDialog::PreTranslateMessage(message);
}

BOOL CTradeSafeProdDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    ShowLists();
    return TRUE;
}

// OK also adds the product that was typed last. The dialog stays open when that product is refused.
void CTradeSafeProdDlg::OnOK()
{
    for (const List list : {Excluded, Only}) {
        CWnd* field = GetDlgItem(IDC_FIRST_FIELD + list);
        if (!field->GetWindowText().empty() && !Add(list))
            return GotoDlgCtrl(field);
    }
    CDialog::OnOK();
}

void CTradeSafeProdDlg::OnButton(UINT id)
{
    // The quotient gives the list and the remainder the button. For id 1105 the difference is 4: 4
    // / 3 = 1 is Only, and 4 % 3 = 1 is AddButton.
    const List list = static_cast<List>((id - IDC_FIRST_BUTTON) / ButtonsOfList);
    switch ((id - IDC_FIRST_BUTTON) % ButtonsOfList) {
    case SearchButton: Resolve(list); break;
    case AddButton:
        Add(list);
        SetDlgItemText(IDC_FIRST_FIELD + list, "");
        break;
    default: Remove(list);
    }
}

std::optional<CString> CTradeSafeProdDlg::Resolve(List list)
{
    return ResolveSymbolInEdit(*GetDlgItemAs<CEdit>(IDC_FIRST_FIELD + list), this);
}

bool CTradeSafeProdDlg::Add(List list)
{
    // A full list gives an empty id without a lookup, which is reported below as IDS_TOO_MANY. No
    // value at all means that Resolve found nothing, and Add then ends without a message of its
    // own. With 19 symbols one more is accepted; with 20 it is refused.
    const std::optional<CString> id = m_lists[list].size() < mostSymbols ? Resolve(list) : CString();
    if (!id)
        return false;
    if (const UINT problem = id->empty() ? IDS_TOO_MANY : FindProblem(*id, m_lists[list])) {
        ShowMessageBoxById(this, problem);
        return false;
    }
    // Adding a symbol to one list takes it out of the other, so that it is not both excluded and
    // allowed.
    std::erase(m_lists[list == Excluded ? Only : Excluded], *id);
    m_lists[list].push_back(*id);
    ShowLists();
    return true;
}

void CTradeSafeProdDlg::Remove(List list)
{
    // GetCurSel is negative when nothing is selected. Otherwise it is also the index in the
    // vector, because ShowLists adds the entries in the same order; a box that sorted them would
    // make this erase the wrong symbol.
    if (const int chosen = GetDlgItemAs<CListBox>(IDC_FIRST_LIST + list)->GetCurSel(); chosen >= 0) {
        m_lists[list].erase(m_lists[list].begin() + chosen);
        ShowLists();
    }
}

// Fills the lists. A symbol that no longer exists is shown by its id, so that the user can remove it.
void CTradeSafeProdDlg::ShowLists()
{
    for (const List list : {Excluded, Only}) {
        CListBox& box = *GetDlgItemAs<CListBox>(IDC_FIRST_LIST + list);
        box.ResetContent();
        for (cstr id : m_lists[list])
            box.AddString(GetSymbolDisplayText(id));
    }
}
