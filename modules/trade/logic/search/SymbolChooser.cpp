/*
 * Runs the symbol list of a search dialog whose controls have ids counted from m_firstId. The
 * symbols of one type are loaded and sorted once. Start prepares the controls and selects the
 * given symbol; Refill rebuilds the rows from the month box and the call and put buttons or, in a
 * dialog without that box, from the typed filter. Rows match m_listed by index and items of the
 * month box match m_months, so each pair must change together.
 */
#include "modules/trade/logic/search/SymbolChooser.h"

#include "modules/quotes/Directory.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/ListCtrl.h"
#include "platform/dialogs/Dialog.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_CODE = 40361;  // 代碼
constexpr UINT IDS_NAME = 59740;  // 名稱
constexpr UINT IDS_LAST = 39001;  // 成交

// The values are also the column indexes in the list, so Start must insert the columns in this
// order.
enum Column { Code, Name, Last };

// The most traded options; selected first even if other products are listed before them
constexpr std::string_view usualOption = "TXO";
constexpr int codeWidth = 110, lastWidth = 70, scrollBarRoom = 24;

// Leaves out contracts that have ended, continuous contracts, which are other names of real months, and spreads, which
// the user chooses leg by leg.
std::vector<SharedAttr> TradableOfType(int symbolType)
{
    std::vector<SharedAttr> symbols = NyDGetAllBaseAttrs();
    std::erase_if(symbols, [&](const SharedAttr& attr) {
        const bool isSpread = attr->type == SymbolType::Futures && attr->subType == SubType::Spread;
        return attr->type != symbolType || attr->tradeCode.empty() || !attr->readId.empty() || isSpread
               || COrderUtil::HasEnded(attr->id);
    });
    // Futures and options are sorted by product and date, so that the contracts of one month are
    // neighbours, as FillMonths needs. Other types are sorted by their own code.
    const bool byCode = symbolType != SymbolType::Futures && symbolType != SymbolType::Option;
    std::ranges::sort(symbols, {}, [&](const SharedAttr& attr) {
        return std::tuple(std::string_view(byCode ? attr->tradeCode : attr->productCode), attr->lastTradingDate,
                          attr->strike, !attr->isCall);
    });
    return symbols;
}

bool IsOfOneMonth(const BaseAttr& first, const BaseAttr& second)
{
    return first.productCode == second.productCode && first.lastTradingDate == second.lastTradingDate;
}

}  // namespace

CSymbolChooser::CSymbolChooser(CDialog& dialog, int firstId, int symbolType)
    : m_dialog(dialog)
    , m_firstId(firstId)
    , m_symbolType(symbolType)
    , m_all(TradableOfType(symbolType))
{
}

void CSymbolChooser::Start(const SymbolChoice& choice)
{
    CListCtrl& list = GetList();
    const bool showsPrices = m_symbolType == SymbolType::Futures || m_symbolType == SymbolType::Option;
    // The name column gets the width that the others leave, less room for a scroll bar, so that no
    // horizontal scrolling is needed.
    const int nameWidth = list.GetClientRect().Width() - codeWidth - (showsPrices ? lastWidth : 0) - scrollBarRoom;
    list.InsertColumn(Code, LoadString(IDS_CODE), LVCFMT_LEFT, codeWidth);
    list.InsertColumn(Name, LoadString(IDS_NAME), LVCFMT_LEFT, nameWidth);
    if (showsPrices)
        list.InsertColumn(Last, LoadString(IDS_LAST), LVCFMT_RIGHT, lastWidth);

    const CString code = NyDGetTradeID(choice.id);
    // Symbols without a trade code were left out of m_all, so an empty code finds nothing.
    const auto found = std::ranges::find(m_all, code, &BaseAttr::tradeCode);
    SharedAttr chosen = found != m_all.end() ? *found : nullptr;
    const bool hasFilter = m_dialog.GetDlgItem(m_firstId + Filter);
    // Without a filter field the given text cannot be shown for the user to correct, so the first
    // symbol that fits it is taken.
    if (!chosen && !hasFilter && !choice.id.empty()) {
        if (const std::vector<SharedAttr> fitting = FindByText(choice.id); !fitting.empty())
            chosen = fitting.front();
    }
    // The month and the call or put button must be set before Refill, which reads them to decide
    // what to list.
    FillMonths(chosen);
    m_dialog.CheckDlgButton(m_firstId + (!chosen || chosen->isCall ? Call : Put), BST_CHECKED);
    if (choice.side != NyT_BS::None)
        m_dialog.CheckDlgButton(m_firstId + (choice.side == NyT_BS::Buy ? Buy : Sell), BST_CHECKED);
    // The text goes into the filter only if it finds something. Otherwise the field is emptied
    // again, so the dialog does not open with a useless filter.
    if (!chosen && hasFilter) {
        m_dialog.SetDlgItemText(m_firstId + Filter, choice.id);
        if (FindListed().empty())
            m_dialog.SetDlgItemText(m_firstId + Filter, "");
    }
    Refill();
    // Refill has already selected a row by its own rule; this replaces it with the wanted symbol.
    // Comparing pointers is enough, since both come from m_all. Null is not in the list, so
    // without a wanted symbol Refill's row stays.
    if (const auto row = std::ranges::find(m_listed, chosen); row != m_listed.end())
        list.SelectItem(static_cast<int>(row - m_listed.begin()));
}

void CSymbolChooser::Refill()
{
    // Must come first: GetChoice uses the selected row as an index into m_listed, and both are
    // replaced below.
    const SharedAttr before = NyDGetBaseAttr(GetChoice().id);
    CListCtrl& list = GetList();
    list.DeleteAllItems();
    m_listed = FindListed();
    // True if Start inserted the third column.
    const bool showsPrices = list.GetHeaderCtrl()->GetItemCount() > Last;
    for (const SharedAttr& attr : m_listed) {
        const int row = list.InsertItem(list.GetItemCount(), attr->tradeCode);
        list.SetItemText(row, Name, attr->name);
        if (showsPrices)
            list.SetItemText(row, Last,
                             CTradeFormatUtil::FormatPrice({.price = COrderUtil::GetFitPrice(attr->id, NyT_BS::None)}));
    }
    // Without rows nothing can be selected, and FindFirstChoice reads the first symbol.
    if (m_listed.empty())
        return;
    constexpr int rowsAround = 5;
    const int first = FindFirstChoice(before);
    // Scrolls to a row up to five below the choice, so that its neighbours are seen, too. The last
    // row is the limit: of 8 rows with choice 6, row 7 is made visible.
    list.EnsureVisible(std::min(first + rowsAround, list.GetItemCount() - 1));
    list.SelectItem(first);
}

SymbolChoice CSymbolChooser::GetChoice() const
{
    SymbolChoice choice;
    if (const int row = GetList().GetNextItem(-1, LVNI_SELECTED); row >= 0)
        choice = {m_listed[row]->id, m_listed[row]->name};
    // Gives 0 when neither button is checked, and `side` then stays None. The ids from Buy to Sell
    // must be consecutive.
    if (const int checked = m_dialog.GetCheckedRadioButton(m_firstId + Buy, m_firstId + Sell))
        choice.side = checked == m_firstId + Buy ? NyT_BS::Buy : NyT_BS::Sell;
    return choice;
}

void CSymbolChooser::MoveChoice(int rows)
{
    CListCtrl& list = GetList();
    // With nothing selected the current row is -1, so a move down by one selects row 0. Moves past
    // either end stop at the first or last row.
    if (!m_listed.empty())
        list.SelectItem(std::clamp(list.GetNextItem(-1, LVNI_SELECTED) + rows, 0, list.GetItemCount() - 1));
}

CListCtrl& CSymbolChooser::GetList() const
{
    // The list is required in each dialog that uses this class, while the month box and the filter
    // field are optional.
    return *m_dialog.GetDlgItemAs<CListCtrl>(m_firstId + List);
}

void CSymbolChooser::FillMonths(const SharedAttr& chosen)
{
    auto* months = m_dialog.GetDlgItemAs<CComboBox>(m_firstId + Month);
    if (!months)
        return;
    months->ResetContent();
    m_months.clear();
    for (const SharedAttr& attr : m_all) {
        // Comparing with the last entry is enough because m_all is sorted by product and date.
        if (!m_months.empty() && IsOfOneMonth(*m_months.back(), *attr))
            continue;
        m_months.push_back(attr);
        const int expiry = attr->lastTradingDate;
        const int item =
            months->AddString(fmt::format("{} {}/{:02}", attr->productCode, YearOf(expiry), MonthOf(expiry)));
        // Holds only until a month of the usual product is selected, so its nearest month stays
        // selected. If two months of another product come first, the selection goes from item 0 to
        // item 2 and stays there. The maximum covers the first pass, when GetCurSel is still -1.
        const bool isFirstUsual = !chosen && attr->productCode == usualOption
                                  && m_months.at(std::max(months->GetCurSel(), 0))->productCode != usualOption;
        if (item == 0 || isFirstUsual || (chosen && IsOfOneMonth(*chosen, *attr)))
            months->SetCurSel(item);
    }
}

std::vector<SharedAttr> CSymbolChooser::FindListed() const
{
    const auto* months = m_dialog.GetDlgItemAs<CComboBox>(m_firstId + Month);
    if (!months)
        return FindByText(m_dialog.GetDlgItemText(m_firstId + Filter));
    const bool wantsCalls = m_dialog.IsDlgButtonChecked(m_firstId + Call);
    std::vector<SharedAttr> listed;
    std::ranges::copy_if(m_all, std::back_inserter(listed), [&](const SharedAttr& attr) {
        // If m_all is empty, no month is selected, but then this test does not run either.
        return IsOfOneMonth(*m_months.at(months->GetCurSel()), *attr) && attr->isCall == wantsCalls;
    });
    return listed;
}

// Returns the symbols whose code begins with `typed`, then those whose name contains it. Short names come first: a
// stock stands before its warrants, and 台指 before 小台指.
std::vector<SharedAttr> CSymbolChooser::FindByText(cstr typed) const
{
    // Typed text and names go through the same conversion, so that they can be compared.
    const CString text = Trimmed(ToSearchText(typed));
    const auto hasCode = [&](const SharedAttr& attr) {
        return StartsWithNoCase(attr->tradeCode, text) || StartsWithNoCase(attr->id, text);
    };
    std::vector<SharedAttr> found;
    std::ranges::copy_if(m_all, std::back_inserter(found), [&](const SharedAttr& attr) {
        return hasCode(attr) || ToSearchText(attr->name).Contains(text);
    });
    // A code match has the key 0 and a name match the length of its name, so code matches lead.
    // Among equals the usual option comes first, and the stable sort keeps the order of m_all for
    // the rest.
    std::ranges::stable_sort(found, {}, [&](const SharedAttr& attr) {
        return std::pair(hasCode(attr) ? 0 : attr->name.size(), attr->productCode != usualOption);
    });
    return found;
}

// Selects the option whose strike is nearest to the former choice, or else to the market price. For other types selects
// the first symbol.
int CSymbolChooser::FindFirstChoice(const SharedAttr& before) const
{
    if (m_symbolType != SymbolType::Option)
        return 0;
    // Keeping the former strike lets the user switch the month or between calls and puts without
    // losing the place. Without a former choice the price of the underlying decides.
    const double wanted = before ? before->strike : COrderUtil::GetFitPrice(m_listed[0]->spotId, NyT_BS::None);
    const auto distance = [&](const SharedAttr& attr) { return std::abs(attr->strike - wanted); };
    // Of two equally near strikes the first one listed wins, which is the lower.
    return static_cast<int>(std::ranges::min_element(m_listed, {}, distance) - m_listed.begin());
}
