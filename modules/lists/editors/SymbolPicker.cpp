/*
 * Runs the symbol search inside a dialog and draws rows of code and name in two columns. Attach
 * connects the controls, fills the drop-downs and does the first search, so it must come before
 * the other calls. Search builds a query from the controls, narrows the result to the chosen
 * group, cuts it to MAX_ROWS and shows it. m_symbols and the rows of m_found keep the same order,
 * which is how GetChosen gets from a row to its symbol.
 */
#include "modules/lists/editors/SymbolPicker.h"

#include "modules/lists/editors/RowEditing.h"
#include "modules/quotes/Directory.h"
#include "modules/utility/TextUtil.h"
#include "platform/drawing/DC.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_ALL_EXCHANGES = 21001;   // 全部市場
constexpr UINT IDS_ALL_TYPES = 21002;       // 全部類別
constexpr UINT IDS_STOCKS = 21003;          // 股票
constexpr UINT IDS_INDICES = 21004;         // 指數
constexpr UINT IDS_FUTURES = 21005;         // 期貨
constexpr UINT IDS_OPTIONS = 21006;         // 選擇權
constexpr UINT IDS_RATES = 21007;           // 匯率
constexpr UINT IDS_FOUND = 21008;           // 共 %d 筆
constexpr UINT IDS_FOUND_TOO_MANY = 21009;  // 僅列出前 %d 筆，請輸入更多文字

constexpr int TEXT_MARGIN = 8;
// Only its width matters: measured in the current font, it sets where the name column begins.
constexpr const char* WIDE_CODE = "TXO00000X0.TF  ";

// The order is that of the rows in the type drop-down, because ReadQuery uses the selected row as
// an index here.
const struct {
    UINT nameId;
    std::vector<int> types;
} typeChoices[] = {
    {IDS_ALL_TYPES, {}},
    {IDS_STOCKS, {SymbolType::Stock, SymbolType::EmergingStock, SymbolType::ForeignStock}},
    {IDS_INDICES,
     {SymbolType::MarketIndex, SymbolType::Index, SymbolType::OrderIndex, SymbolType::DerivativesIndex,
      SymbolType::QuantityIndex, SymbolType::ForeignIndex}},
    {IDS_FUTURES, {SymbolType::Futures}},
    {IDS_OPTIONS, {SymbolType::Option}},
    {IDS_RATES, {SymbolType::Rate}},
};

}  // namespace

void CCodeListBox::DrawItemContent(CDC& dc, int index, const CRect& rect)
{
    constexpr UINT format = DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | DT_NOPREFIX;
    const CString row = GetText(index);
    // A row without a tab keeps the full width; otherwise the code's right edge becomes the name's
    // left edge.
    CRect code = rect.Deflated(TEXT_MARGIN, 0), name = code;
    if (row.Contains("\t"))
        name.left = code.right = code.left + GetFont()->GetTextWidth(WIDE_CODE);
    dc.DrawText(GetSubstringBefore(row, "\t"), &code, format);
    dc.DrawText(GetSubstringAfter(row, "\t"), &name, format);
}

CSymbolPicker::CSymbolPicker(const CVELSymbolListMgr& lists)
    : m_lists(lists)
    , m_exchanges(NyDGetExch())
{
}

void CSymbolPicker::Attach(CWnd& dialog, cstr typed)
{
    m_text.SubclassDlgItem(IDC_TEXT, &dialog);
    m_range.SubclassDlgItem(IDC_RANGE, &dialog);
    m_found.SubclassDlgItem(IDC_FOUND, &dialog);
    if (m_type.SubclassDlgItem(IDC_TYPE, &dialog)) {
        for (const auto& choice : typeChoices)
            m_type.AddString(LoadString(choice.nameId));
        m_type.SetCurSel(0);
    }
    FillRanges();
    m_text.SetWindowText(typed);
    m_text.SetSel(0, -1);
    m_text.SetFocus();
    Search();
}

// Row 0 stands for all exchanges, then come the exchanges, then the groups. ReadQuery and
// ChosenGroup calculate with this order, so each group row must be added together with its entry
// in m_groups.
void CSymbolPicker::FillRanges()
{
    m_range.AddString(LoadString(IDS_ALL_EXCHANGES));
    for (const ExchangeInfo& exchange : m_exchanges)
        m_range.AddString(exchange.name);
    for (const ListCategory& category : GetListCategories(m_lists, Rankings::No)) {
        for (const CListID& list : category.lists) {
            if (list.IsGroup()) {
                m_range.AddString(category.name + " - " + list.GetName());
                m_groups.push_back(list);
            }
        }
    }
    m_range.SetCurSel(0);
}

SymbolQuery CSymbolPicker::ReadQuery() const
{
    SymbolQuery query{.text = m_text.GetWindowText(),
                      .symbolTypes = typeChoices[std::max(m_type.GetCurSel(), 0)].types};
    // Row 2 gives index 1, the second exchange. Row 0 and the group rows fall outside the range
    // and leave the query without an exchange.
    if (const int exchange = m_range.GetCurSel() - 1; exchange >= 0 && exchange < std::ssize(m_exchanges))
        query.exchanges = {m_exchanges[exchange].number};
    return query;
}

const SymbolGroup* CSymbolPicker::ChosenGroup() const
{
    // With 3 exchanges, row 4 gives 4 - 1 - 3 = 0, the first group; smaller rows give a negative
    // index and no group.
    const std::ptrdiff_t index = m_range.GetCurSel() - 1 - std::ssize(m_exchanges);
    return index < 0 ? nullptr : m_lists.FindGroup(GroupClassOf(m_groups[index].GetType()), m_groups[index].GetID());
}

void CSymbolPicker::Search()
{
    m_symbols = m_lists.GetSymbolTableMgr().Search(ReadQuery());
    if (const SymbolGroup* group = ChosenGroup()) {
        const std::set<CString> members(group->symbols.begin(), group->symbols.end());
        std::erase_if(m_symbols, [&](const SharedAttr& symbol) { return !members.contains(symbol->id); });
    }
    // Tested after the group filter but before the cut: 730 matches show 500 rows and the message
    // for too many, while exactly 500 show the plain count.
    const bool areTooMany = std::ssize(m_symbols) > MAX_ROWS;
    if (areTooMany)
        m_symbols.resize(MAX_ROWS);

    // Selects the first match, so that the user can confirm it without leaving the text field.
    ShowRows(m_found, m_symbols, [](const SharedAttr& symbol) { return CCodeListBox::Row(symbol->id, symbol->name); },
             {0});
    m_found.GetParent()->SetDlgItemText(
        IDC_COUNT, Format(LoadString(areTooMany ? IDS_FOUND_TOO_MANY : IDS_FOUND), m_found.GetCount()));
}

std::vector<SharedAttr> CSymbolPicker::GetChosen() const
{
    std::vector<SharedAttr> chosen;
    for (const int row : m_found.GetSelItems())
        chosen.push_back(m_symbols[row]);
    return chosen;
}

bool CSymbolPicker::TakeKey(const MSG& message)
{
    const WPARAM key = message.wParam;
    const bool moves = key == VK_UP || key == VK_DOWN || key == VK_PRIOR || key == VK_NEXT;
    // Only keys meant for the text field are redirected; in a drop-down the arrows keep their own
    // effect.
    if (message.message != WM_KEYDOWN || message.hwnd != m_text.m_hWnd || !moves)
        return false;
    m_found.SendMessage(WM_KEYDOWN, key, message.lParam);
    return true;
}
