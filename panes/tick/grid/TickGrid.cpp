#include "panes/tick/grid/TickGrid.h"

#include "app/MainFrameInterface.h"
#include "app/symbols/SymbolText.h"
#include "market/StockMgr.h"
#include "modules/lists/editors/ListEditors.h"
#include "panes/framework/PageView.h"
#include "panes/framework/PaneMessages.h"
#include "panes/framework/PaneWnd.h"
#include "panes/tick/TickChildWnd.h"
#include "platform/menus/Menu.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT ID_GRID = 5566;
constexpr UINT IDS_ADD_TO_LIST = 40031;     // 加入自選商品組合...
constexpr UINT IDS_TIP_LABEL_BASE = 40102;  // 商品代碼, and one for each further field of the tip

constexpr int tipFields[] = {Field::ID,     Field::Name,          Field::TradingDate, Field::Time, Field::Last,
                             Field::Change, Field::ChangePercent, Field::High,        Field::Low};

// Missing values lie below all others. Prices compare as they are written, whatever their decimals.
std::pair<double, CString> SortKeyOf(cstr id, const CStockKey* symbol, int field)
{
    if (IsTextField(field))
        return {0, symbol ? symbol->GetFieldText(field) : CString(id)};
    const double value = symbol ? symbol->GetDoubleField(GetShownField(*symbol, field)) : NO_DOUBLE;
    const bool isPrice = value != NO_DOUBLE && CStockAttr::IsScaledByDecimals(field);
    return {isPrice ? symbol->PriceToDouble(ToFieldValue(value)) : value, {}};
}

CString TipOf(const CStockKey& symbol)
{
    CString tip;
    UINT labelId = IDS_TIP_LABEL_BASE;
    for (const int field : tipFields) {
        const CString value =
            field == Field::Name ? GetSymbolDisplayText(symbol.GetID(), ShownId::Yes) : symbol.GetFieldText(field);
        tip += Format("%s%s ： %s", tip.empty() ? "" : "\n", LoadString(labelId++), value);
    }
    return tip;
}

}  // namespace

const MessageMap CTickGrid::s_messages{&CQuoteDraw::s_messages,
                                       {
                                           {WM_SIZE, &CTickGrid::OnSize},
                                           {WM_KEYDOWN, &CTickGrid::OnKeyDown},
                                           {WM_MOUSEWHEEL, &CTickGrid::OnMouseWheel},
                                           {WM_CONTEXTMENU, &CTickGrid::OnContextMenu},
                                           {ReflectedNotification{HEADER_CLICKED}, &CTickGrid::OnHeaderClicked},
                                           {ReflectedNotification{ROW_CLICKED}, &CTickGrid::OnRowClicked},
                                           {ReflectedNotification{ROW_DBLCLK}, &CTickGrid::OnRowDoubleClicked},
                                       }};

BOOL CTickGrid::Create(CTickChildWnd& view, const std::vector<int>& fields)
{
    m_view = &view;
    if (!CGrid::Create(&view, view.GetClientRect(), ID_GRID) || !m_tips.Create(this))
        return FALSE;
    m_tips.AddHitTestTool(this);
    EnableColumnSizing(FALSE);
    SetFields(fields);
    SetFixedColumnCount(GetColumnCount());
    OnFontChanged();
    return TRUE;
}

void CTickGrid::SetSymbolKeys(const std::vector<CString>& ids)
{
    for (const CString& id : ids)
        m_records.AddPoolStockKey(id);
    for (const CString& id : std::exchange(m_symbols, ids))
        m_records.DelPoolStockKey(id);
    Refresh();
}

void CTickGrid::OnNyDDataNotify(int event, const NyDNotify& record)
{
    if (m_records.DoNyDSDataNotify(event, &record) == 0)
        return;
    for (int item = GetTopItem(); item < std::min(GetItemCount(), GetTopItem() + GetVisibleRowCount() + 1); ++item)
        OnItemChanged(item);
}

void CTickGrid::OnFontChanged()
{
    const bool hasCodeColumn = GetColumnCount() > 0 && GetField(0) == Field::ID;
    SetLook(m_view->GetModeData().m_font, {.showsSymbolCode = !hasCodeColumn && m_view->GetModeData().m_showSymbolID});
    FitColumns();
}

void CTickGrid::Refresh()
{
    const CString selected = GetSelectedSymbol();
    const auto [column, state] = GetSortSetting();
    const bool isSorted = column >= 0 && column < GetColumnCount() && (state == Descending || state == Ascending);
    m_order = m_symbols;
    if (isSorted)
        Sort(GetField(column), state);
    SetSortMark(isSorted ? column : -1, state == Ascending ? SortOrder::Ascending : SortOrder::Descending);
    ReloadItems();

    const auto found = std::ranges::find(m_order, selected);
    SelectRow(found == m_order.end() ? 0 : static_cast<int>(found - m_order.begin()));
    FitColumns();
}

void CTickGrid::SelectRow(int item)
{
    item = std::min(std::max(item, 0), GetItemCount() - 1);
    SetCursorItem(item);
    ScrollTo(std::clamp(GetTopItem(), item - std::max(GetVisibleRowCount() - 1, 0), item));
}

CString CTickGrid::GetSelectedSymbol() const
{
    return GetCursorItem() >= 0 && GetCursorItem() < GetItemCount() ? m_order[GetCursorItem()] : CString();
}

INT_PTR CTickGrid::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const CStockKey* symbol = GetNamedSymbolAt(point);
    if (!symbol || !symbol->IsQuoteValid())
        return -1;
    info->uId = HitTestItem(point);
    info->rect = GetCellRect(HitTestRow(point), HitTestColumn(point));
    info->lpszText = TipOf(*symbol);
    return static_cast<INT_PTR>(info->uId);
}

QuoteCell CTickGrid::MakeCell(int item, int field) const
{
    return MakeQuoteCell(m_order[item], m_records.GetPoolStockKey(m_order[item]), field, GetColorSet(),
                         GetCellOptions());
}

void CTickGrid::OnSize(UINT type, int cx, int cy)
{
    CQuoteDraw::OnSize(type, cx, cy);
    ScrollTo(GetTopItem());
    FitColumns();
}

void CTickGrid::OnKeyDown(UINT key, UINT /*repeat*/, UINT /*flags*/)
{
    switch (key) {
    case VK_UP: return SelectRow(GetCursorItem() - 1);
    case VK_DOWN: return SelectRow(GetCursorItem() + 1);
    case VK_PRIOR: return SelectRow(GetCursorItem() - GetVisibleRowCount());
    case VK_NEXT: return SelectRow(GetCursorItem() + GetVisibleRowCount());
    }
}

BOOL CTickGrid::OnMouseWheel(UINT /*flags*/, short delta, CPoint /*screen*/)
{
    ScrollTo(GetTopItem() + (delta > 0 ? -1 : 1) * GetVisibleRowCount());
    return TRUE;
}

// Beside the names it is the pane's menu.
void CTickGrid::OnContextMenu(CWnd* clicked, CPoint screenPoint)
{
    CPoint point = screenPoint;
    ScreenToClient(&point);
    CStockKey* symbol = GetNamedSymbolAt(point);
    if (!symbol)
        return CQuoteDraw::OnContextMenu(clicked, screenPoint);
    SelectRow(HitTestItem(point));

    CMenu menu;
    if (IMainFrame* mainFrame = GetMainFrame(this))
        mainFrame->AppendSymbolMenu(menu, symbol);
    menu.AppendMenu(MF_SEPARATOR);
    menu.AppendMenu(MF_STRING, PaneCommand::AddToList, LoadString(IDS_ADD_TO_LIST));

    const CString id = symbol->GetID();
    const HWND self = m_hWnd;
    const UINT command = menu.TrackPopupMenu(TPM_RETURNCMD, screenPoint.x, screenPoint.y, this);
    if (command == 0 || !IsWindow(self))
        return;
    if (command == PaneCommand::AddToList)
        DoSymbolAddUI(GetStockMgr()->GetSymbolListMgr(), this, id);
    else if (CPaneWnd* pane = m_view->GetHostPane())
        pane->HandleMenuCommand(command, m_records.GetPoolStockKey(id));
}

void CTickGrid::OnHeaderClicked(GridNotify* notice)
{
    const auto [column, state] = GetSortSetting();
    state = notice->column != column || state == Unsorted ? Descending : state == Descending ? Ascending : Unsorted;
    column = notice->column;
    m_view->GetHost().MarkPageModified(Modified::View);
    Refresh();
}

void CTickGrid::ChooseSymbol(const GridNotify& notice, BOOL openLinked)
{
    const int item = GetTopItem() + notice.row;
    if (notice.row < 0 || item >= GetItemCount())
        return;
    SelectRow(item);
    CPaneWnd* pane = m_view->GetHostPane();
    if (pane && IsNameColumn(notice.column) && m_records.GetPoolStockKey(m_order[item]))
        pane->SetPageSymbol(GetSelectedSymbol(), openLinked, TRUE);
}

void CTickGrid::Sort(int field, int state)
{
    std::map<CString, std::pair<double, CString>> keys;
    for (const CString& id : m_order)
        keys[id] = SortKeyOf(id, m_records.GetPoolStockKey(id), field);
    std::ranges::stable_sort(
        m_order, [&](cstr a, cstr b) { return state == Ascending ? keys[a] < keys[b] : keys[b] < keys[a]; });
}

// Each gets what it needs and an equal share of the rest.
void CTickGrid::FitColumns()
{
    int spare = GetClientRect().Width();
    for (int column = 0; column < GetColumnCount(); ++column)
        spare -= GetNeededWidth(column);
    for (int column = 0; column < GetColumnCount(); ++column)
        SetColumnWidth(column, GetNeededWidth(column) + std::max(spare, 0) / GetColumnCount());
    UpdateLayout();
}

void CTickGrid::ScrollTo(int topItem)
{
    SetTopItem(std::max(std::min(topItem, GetItemCount() - GetVisibleRowCount()), 0));
}

std::pair<int&, int&> CTickGrid::GetSortSetting() const
{
    CTickModeData& settings = m_view->GetModeData();
    if (m_view->GetKind() == TickKind::ComparedSymbols)
        return {settings.m_compareGridSortedCol, settings.m_compareGridSortedState};
    return {settings.m_derivedGridSortedCol, settings.m_derivedGridSortedState};
}

bool CTickGrid::IsNameColumn(int column) const
{
    return column >= 0 && (GetField(column) == Field::ID || GetField(column) == Field::Name);
}

CStockKey* CTickGrid::GetNamedSymbolAt(CPoint point) const
{
    const int item = HitTestItem(point);
    return item >= 0 && IsNameColumn(HitTestColumn(point)) ? m_records.GetPoolStockKey(m_order[item]) : nullptr;
}
