// CTickGrid: mouse and menus.
#include "panes/tick/grid/TickGrid.h"

#include "app/MainFrameInterface.h"
#include "app/OrderEntryInterface.h"
#include "app/PageFunctions.h"
#include "app/symbols/SymbolText.h"
#include "market/StockMgr.h"
#include "modules/lists/editors/ListEditors.h"
#include "panekit/framework/PaneWnd.h"
#include "panes/tick/TickChildWnd.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Menu.h"
#include "platform/resources/Resources.h"
#include "ui/alerts/AlertMarks.h"

namespace {

constexpr UINT IDS_ADD_TO_LIST = 40031;     // 加入自選商品組合...
// TipOf adds one to this ID for each entry of tipFields, so the label strings must stand in the
// same order as the fields: Last is the fifth entry and gets 40106.
constexpr UINT IDS_TIP_LABEL_BASE = 40102;  // 商品代碼, and one for each further field of the tip

constexpr int tipFields[] = {Field::ID,     Field::Name,          Field::TradingDate, Field::Time, Field::Last,
                             Field::Change, Field::ChangePercent, Field::High,        Field::Low};

// A change or percentage that has no value gives an empty text here instead of what GetFieldText
// would return for it. The name comes from GetSymbolDisplayText, so the tip words it as that
// function does and not as the field's own text.
CString TipValue(const CStockKey& symbol, int field)
{
    if (field == Field::Name)
        return GetSymbolDisplayText(symbol.GetID(), ShownId::Yes);
    const bool staysEmpty = field == Field::Change || field == Field::ChangePercent;
    return staysEmpty && symbol.GetField(field) == NO_VALUE ? CString() : symbol.GetFieldText(field);
}

CString TipOf(const CStockKey& symbol)
{
    CString tip;
    // The line break is put before a line, and left out while the tip is still empty, so the text
    // has no blank line at either end.
    for (UINT labelId = IDS_TIP_LABEL_BASE; const int field : tipFields)
        tip += Format("%s%s ： %s", tip.empty() ? "" : "\n", LoadString(labelId++), TipValue(symbol, field));
    return tip;
}

}  // namespace

// With `openLinked` the host is asked first, and if it takes the symbol the page is left alone.
// Otherwise the page gets the symbol, provided that the pool has a record for it and the main
// frame is not in plain full screen. A missing main frame does not block this.
void CTickGrid::LinkSelectedSymbol(BOOL openLinked)
{
    if (openLinked && m_view->GetHost().OpenListedSymbol(GetSelectedSymbol()))
        return;
    const IMainFrame* mainFrame = GetMainFrame(this);
    CPaneWnd* pane = m_view->GetHostPane();
    if (pane && m_records.GetPoolStockKey(GetSelectedSymbol()) && !(mainFrame && mainFrame->IsPlainFullScreen()))
        pane->SetPageSymbol(GetSelectedSymbol(), openLinked, TRUE);
}

INT_PTR CTickGrid::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    // This test comes first because a symbol is found only where both an item and a column are
    // hit. The later calls can then rely on a valid column.
    const CStockKey* symbol = GetSymbolAt(point);
    if (!symbol || !symbol->IsQuoteValid() || IsOverAlertMark(*this, point)
        || !IsNameField(GetField(HitTestColumn(point))))
        return -1;
    // The ID is the item's index in the whole list, not the visible row. After scrolling, the same
    // place on the screen therefore has a different ID.
    info->uId = HitTestItem(point);
    info->rect = GetCellRect(HitTestRow(point), HitTestColumn(point));
    info->lpszText = TipOf(*symbol);
    return static_cast<INT_PTR>(info->uId);
}

void CTickGrid::OnMouseMove(UINT flags, CPoint point)
{
    // Requests the leave message, whose handler clears the hot spot. Without it a name could stay
    // highlighted after the mouse has left the grid.
    TrackMouseEvent();
    const int column = HitTestColumn(point);
    if (column >= 0 && GetHeaderRect().PtInRect(point))
        SetHotSpot(HotSpot{HotSpot::HEADER, column});
    else
        SetHotSpot(HitTestSymbolText(point) ? std::optional(HotSpot{HitTestRow(point), column}) : std::nullopt);
    CQuoteDraw::OnMouseMove(flags, point);
    PassMouseToAlertMarks(MarkMouse::Move, *this, point);
}

void CTickGrid::OnLButtonDown(UINT flags, CPoint point)
{
    // Alert marks lie inside the name cell, so they get the click first. A click they take neither
    // selects the row nor changes the page's symbol.
    if (PassMouseToAlertMarks(MarkMouse::Click, *this, point))
        return;
    CQuoteDraw::OnLButtonDown(flags, point);
    // Tested before SelectRow, because that call can scroll and bring a different row under the
    // point.
    const bool isOnSymbol = HitTestSymbolText(point);
    if (const int item = HitTestItem(point); item >= 0)
        SelectRow(item);
    if (isOnSymbol)
        LinkSelectedSymbol(FALSE);
    else
        PassCellToOrder(point, OrderClick::Single);
}

// A double click on a code or name opens something for the symbol: the Trend function if the pane
// is a multi-pane, else the linked page. On other cells it goes to order entry, and outside the
// items or on an alert mark to the base class.
void CTickGrid::OnLButtonDblClk(UINT flags, CPoint point)
{
    if (HitTestItem(point) < 0 || IsOverAlertMark(*this, point))
        return CQuoteDraw::OnLButtonDblClk(flags, point);
    if (!HitTestSymbolText(point)) {
        PassCellToOrder(point, OrderClick::Double);
        return;
    }
    SelectRow(HitTestItem(point));
    CPaneWnd* pane = m_view->GetHostPane();
    if (!pane || !pane->IsMultiPane())
        return LinkSelectedSymbol(TRUE);
    CString list;
    // The argument is the symbol alone, or symbol and list name with a bar between them, such as
    // "2330.TW|Mine" for a list named Mine.
    pane->OpenLink(PageFunction::Trend, GetSelectedSymbol() + (pane->GetListName(list) ? "|" + list : ""));
}

BOOL CTickGrid::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    // The message carries no mouse position, so it is read here and converted from screen to
    // client coordinates. If order entry accepts the hover, TRUE is returned and the base class
    // does not get to choose a cursor.
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    return PassCellToOrder(point, OrderClick::Hover) || CQuoteDraw::OnSetCursor(under, hitTest, message);
}

// On a code or name, opens the symbol's menu; elsewhere the pane's.
void CTickGrid::OnContextMenu(CWnd* clicked, CPoint screenPoint)
{
    CPoint point = screenPoint;
    ScreenToClient(&point);
    CStockKey* symbol = HitTestSymbolText(point) ? GetSymbolAt(point) : nullptr;
    if (!symbol)
        return CQuoteDraw::OnContextMenu(clicked, screenPoint);
    // The menu opens at the lower left corner of the cell, not at the mouse, so the name stays
    // readable. The corner is taken before SelectRow, which can scroll.
    const CRect cell = GetCellRect(HitTestRow(point), HitTestColumn(point));
    CPoint below(cell.left, cell.bottom);
    ClientToScreen(&below);
    SelectRow(HitTestItem(point));
    ShowSymbolMenu(*symbol, below);
}

void CTickGrid::ShowSymbolMenu(CStockKey& symbol, CPoint screenPoint)
{
    CPaneWnd* pane = m_view->GetHostPane();
    if (!pane)
        return;
    pane->ActivateFrame();
    CMenu menu;
    if (IMainFrame* mainFrame = GetMainFrame(this))
        mainFrame->AppendSymbolMenu(menu, &symbol);
    menu.AppendMenu(MF_SEPARATOR);
    menu.AppendMenu(MF_STRING, PaneCommand::AddToList, LoadString(IDS_ADD_TO_LIST));
    CPaneWnd::AppendAlertMenuItem(menu);

    const CString id = symbol.GetID();  // copied, because the list may change while the menu is open
    // TPM_RETURNCMD makes the call wait and return the chosen command instead of posting it; 0
    // means that the menu was closed without a choice.
    const UINT command = menu.TrackPopupMenu(TPM_RETURNCMD | TPM_RIGHTBUTTON, screenPoint.x, screenPoint.y, this);
    if (command == 0)
        return;
    if (command == PaneCommand::AddToList)
        DoSymbolAddUI(GetStockMgr()->GetSymbolListMgr(), this, id);
    else
        pane->HandleMenuCommand(command, m_records.GetPoolStockKey(id));
}

void CTickGrid::SetHotSpot(std::optional<HotSpot> spot)
{
    if (spot == m_hotSpot)
        return;
    // Takes the old spot out and stores the new one in one step, then repaints both. Going from a
    // name in row 2 to a column head repaints that cell and the header; an empty spot repaints
    // nothing.
    for (const std::optional<HotSpot>& changed : {std::exchange(m_hotSpot, spot), spot}) {
        if (changed && changed->row == HotSpot::HEADER)
            InvalidateHeader();
        else if (changed)
            InvalidateCell(changed->row, changed->column);
    }
}

bool CTickGrid::HitTestSymbolText(CPoint point) const
{
    // GetSymbolAt must come first: it rules out points without an item or column, for which no
    // text rectangle can be computed.
    return GetSymbolAt(point) && GetSymbolTextRect(HitTestRow(point), HitTestColumn(point)).PtInRect(point);
}

CRect CTickGrid::GetSymbolTextRect(int row, int column) const
{
    if (!IsNameField(GetField(column)))
        return {};
    // The text ends where its own width ends, but at the latest before the room for the alert
    // mark. With a cell from 100 to 200, a padding of 4 and 16 reserved, a text 50 wide covers 104
    // to 154, and one 120 wide is cut at 180.
    CRect text = GetCellRect(row, column).Deflated(Measure::cellPadding, 0);
    text.right -= GetReservedWidth(column);
    const int width = GetCellStyle().textFont.CalcTextSize(MakeCell(GetTopItem() + row, GetField(column)).text).cx;
    text.right = std::min(text.right, text.left + width);
    return text;
}

CStockKey* CTickGrid::GetSymbolAt(CPoint point) const
{
    const int item = HitTestItem(point);
    // m_order is indexed by item, so the hit must be an item index that already includes the
    // scroll position. The result is null where the point hits no item or no column.
    return item >= 0 && HitTestColumn(point) >= 0 ? m_records.GetPoolStockKey(m_order[item]) : nullptr;
}

// Returns true if order entry has accepted the cell. The tests run from left to right, so the
// column is used only once a symbol has been found under the point. OnSetCursor depends on the
// result, while the click handlers ignore it.
bool CTickGrid::PassCellToOrder(CPoint point, OrderClick click)
{
    CStockKey* symbol = GetSymbolAt(point);
    IOrderEntry* orders = GetOrderEntry(this);
    return symbol && orders && orders->PassQuoteToOrder(symbol, GetField(HitTestColumn(point)), click);
}
