/*
 * Lets the user keep the system's choice of exchanges or make and order his own. While the page is
 * open, the list box holds the state: OnApply() stores the order of its rows and their check marks
 * in m_values. FillExchanges() rebuilds the list from m_values each time a radio button is
 * clicked, so moves and marks not yet applied are dropped then.
 */
#include "settings/system/SysparmTab3.h"

#include "app/UserValues.h"
#include "modules/common/Messages.h"
#include "modules/lists/SymbolTableMgr.h"
#include "modules/quotes/Directory.h"
#include "platform/controls/Button.h"
#include "platform/dialogs/PropertySheet.h"

namespace {

constexpr UINT IDD_MARKETS = 223;
constexpr UINT IDS_NO_EXCHANGE = 59363;  // 不得選取少於一個交易所別
constexpr UINT IDI_UP = 7165;
constexpr UINT IDI_DOWN = 7166;

constexpr int IDC_SYSTEM_CHOICE = 1198, IDC_USERS_CHOICE = 1199;
constexpr int IDC_EXCHANGES = 26090, IDC_UP = 1102, IDC_DOWN = 1103;
constexpr int IDC_EMERGING_HISTORY = 1216, IDC_SIMULATED_QUOTES = 1217;

}  // namespace

const MessageMap CSysparmTab3::s_messages{
    &CPropertyPage::s_messages,
    {
        {Command{IDC_SYSTEM_CHOICE, IDC_USERS_CHOICE}, &CSysparmTab3::FillExchanges},
        {Command{IDC_UP, IDC_DOWN}, &CSysparmTab3::OnMove},
        {ControlEvent{LBN_SELCHANGE, IDC_EXCHANGES}, &CSysparmTab3::EnableMoveButtons},
    }};

CSysparmTab3::CSysparmTab3(SysParamValues& values)
    : CPropertyPage(IDD_MARKETS)
    , m_values(values)
{
}

BOOL CSysparmTab3::OnInitDialog()
{
    // The list must be attached before FillExchanges() writes to it, and the radio buttons must be
    // set before that asks IsUsersChoice().
    m_exchanges.SubclassDlgItem(IDC_EXCHANGES, this);
    GetDlgItemAs<CButton>(IDC_UP)->SetIconId(IDI_UP);
    GetDlgItemAs<CButton>(IDC_DOWN)->SetIconId(IDI_DOWN);
    CheckRadioButton(IDC_SYSTEM_CHOICE, IDC_USERS_CHOICE, IDC_SYSTEM_CHOICE + m_values.DefExchMode);
    CheckDlgButton(IDC_EMERGING_HISTORY, m_values.ShowTSEKData);
    CheckDlgButton(IDC_SIMULATED_QUOTES, m_values.ShowSimQuote);
    FillExchanges();
    return CPropertyPage::OnInitDialog();
}

BOOL CSysparmTab3::OnApply()
{
    // The order includes unchecked rows, so that they keep their place: rows 3, 1, 2 with 1 and 2
    // checked give the order {3, 1, 2} and the defaults {1, 2}.
    std::vector<int> order, defaults;
    for (int index = 0; index < m_exchanges.GetCount(); ++index) {
        order.push_back(static_cast<int>(m_exchanges.GetItemData(index)));
        if (m_exchanges.GetCheck(index))
            defaults.push_back(order.back());
    }
    if (defaults.empty())
        return Refuse(IDC_EXCHANGES, LoadString(IDS_NO_EXCHANGE));
    m_values.DefExchMode = IsUsersChoice();
    m_values.UserDefExch = std::move(defaults);
    m_values.UserDefExchOrder = std::move(order);
    m_values.ShowTSEKData = IsDlgButtonChecked(IDC_EMERGING_HISTORY);
    m_values.ShowSimQuote = IsDlgButtonChecked(IDC_SIMULATED_QUOTES);
    return TRUE;
}

// Lists the exchanges in the user's own order. Exchanges to which he was given access later come last.
void CSysparmTab3::FillExchanges()
{
    const bool hasOwnOrder = IsUsersChoice() && !m_values.UserDefExch.empty() && !m_values.UserDefExchOrder.empty();
    std::vector<int> numbers = hasOwnOrder ? m_values.UserDefExchOrder : std::vector<int>();
    std::ranges::copy(ParseExchangeList(GetUserValue("EXCHAUTH")), std::back_inserter(numbers));

    const std::vector<ExchangeInfo> known = NyDGetExch();
    m_exchanges.ResetContent();
    // With the stored order {2, 1} and the access list {1, 2, 3}, the numbers are 2, 1, 1, 2, 3
    // and the rows become 2, 1, 3. FindItemData() filters out the repeats, and a number that is
    // not in known is skipped, as there is no name to show for it.
    for (const int number : numbers) {
        const auto exchange = std::ranges::find(known, number, &ExchangeInfo::number);
        if (exchange != known.end() && m_exchanges.FindItemData(number) < 0)
            InsertExchange(-1, exchange->name, number,
                           !hasOwnOrder || std::ranges::count(m_values.UserDefExch, number));
    }
    m_exchanges.EnableWindow(IsUsersChoice());
    m_exchanges.SetCurSel(IsUsersChoice() ? 0 : -1);
    EnableMoveButtons();
}

void CSysparmTab3::OnMove(UINT button)
{
    const int from = m_exchanges.GetCurSel();
    const int to = from + (button == IDC_UP ? -1 : 1);
    // With nothing selected from is -1, and a move down would give a valid to of 0, so from needs
    // its own test.
    if (from < 0 || to < 0 || to >= m_exchanges.GetCount())
        return;
    const CString name = m_exchanges.GetText(from);
    const int number = static_cast<int>(m_exchanges.GetItemData(from));
    const bool isDefault = m_exchanges.GetCheck(from);
    m_exchanges.DeleteString(from);
    // The target needs no correction after the deletion: moving B down in A, B, C leaves A, C, and
    // inserting at 2 gives A, C, B.
    InsertExchange(to, name, number, isDefault);
    m_exchanges.SetCurSel(to);
    // The focus returns to the list before EnableMoveButtons() can disable the button just
    // pressed, since a disabled button that has the focus leaves the keyboard without effect.
    m_exchanges.SetFocus();
    EnableMoveButtons();
}

void CSysparmTab3::EnableMoveButtons()
{
    const int chosen = m_exchanges.GetCurSel();
    EnableDlgItem(IDC_UP, chosen > 0);
    EnableDlgItem(IDC_DOWN, chosen >= 0 && chosen < m_exchanges.GetCount() - 1);
}

bool CSysparmTab3::IsUsersChoice() const
{
    return IsDlgButtonChecked(IDC_USERS_CHOICE);
}

void CSysparmTab3::InsertExchange(int index, cstr name, int number, bool isDefault)
{
    // An index of -1 appends the item. InsertString() returns the real position, which the next
    // two calls need.
    index = m_exchanges.InsertString(index, name);
    m_exchanges.SetItemData(index, number);
    m_exchanges.SetCheck(index, isDefault);
}
