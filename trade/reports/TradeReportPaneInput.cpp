// CTradeReportPaneImpl: what the user does with the rows, by keys, buttons and menus.
#include "trade/reports/TradeReportPaneImpl.h"

#include "app/MainFrameInterface.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "platform/core/Encoding.h"
#include "platform/resources/Resources.h"
#include "trade/frame/TradeDesk.h"
#include "trade/frame/panes/TradePane.h"
#include "trade/reports/OrderActions.h"
#include "ui/trade/OrderWindows.h"

namespace {

// Windows sends this character for Ctrl+Backspace. It lies above the space, so the test for
// control characters does not catch it.
constexpr UINT deleteCharacter = 0x7F;

}  // namespace

BOOL CTradeReportPaneImpl::PreTranslateMessage(MSG* message)
{
    // The rows see each message first. What they take goes no further, so Enter on a row cannot
    // also reach the dialog's default button.
    return TakeRowKey(*message) || CDialog::PreTranslateMessage(message);
}

bool CTradeReportPaneImpl::TakeRowKey(const MSG& message)
{
    const bool isOrder = message.hwnd == m_orders.m_hWnd;
    const auto key = static_cast<UINT>(message.wParam);
    const bool isComposed = message.message == WM_IME_STARTCOMPOSITION;
    // Edit fields answer WM_GETDLGCODE with DLGC_HASSETSEL. Text typed there belongs to the field
    // and must not be diverted.
    if ((isComposed || message.message == WM_CHAR)
        && (::SendMessage(message.hwnd, WM_GETDLGCODE) & DLGC_HASSETSEL) == 0) {
        IMainFrame* frame = GetMainFrame(this);
        CTradeDesk* desk = CTradeDesk::Of(this);
        // If the window around this pane has an order bar, typed characters go there.
        const auto* host = FindAncestor<CVeltViewInterface>();
        // Control characters and the space cannot begin a code. A starting composition has no
        // character in wParam, so that test is skipped for it.
        if ((!isComposed && (key <= ' ' || key == deleteCharacter)) || !frame || !frame->GetFrameWindow().IsChild(this)
            || !desk || desk->IsInTradeWorkspace() || (host && host->GetTradeBar()))
            return false;
        // In a CTradePane the order entry is asked first. The symbol box gets the character only
        // if the entry declines it.
        if (FindAncestor<CTradePane>() && desk->GetOrderEntry().TakeTypedCode(message))
            return true;
        // When a composition starts there is no character to pass on yet. Returning false leaves
        // the message to the input method, which would otherwise lose it.
        if (!isComposed)
            frame->SetSymbolBoxText(ToUtf8(static_cast<char32_t>(key)), TRUE, TRUE, -1);
        return !isComposed;
    }
    // Only a message for the table of orders gets a row here. The fills have no keys of their own.
    const CXTPReportRow* row = isOrder ? m_orders.GetFocusedRow() : nullptr;
    const COrder* order = m_orders.GetOrder(row);
    if (message.message != WM_KEYDOWN || !order
        || (key != VK_SPACE && key != VK_DELETE && key != VK_RETURN && key != VK_APPS))
        return false;
    // A key that is held down acts once. Its repeats are swallowed, or Space would keep flipping
    // the tick and Delete could ask for the same cancellation again.
    if (HIWORD(message.lParam) & KF_REPEAT)
        return true;
    if (key == VK_SPACE)
        m_orders.ToggleCheck(*row);
    else if (key != VK_DELETE) {
        // Enter and the menu key open the menu at the lower left corner of the row. TrackPopupMenu
        // needs that point in screen coordinates.
        CRect place = m_orders.GetRowRect(row->GetIndex());
        m_orders.ClientToScreen(&place);
        ShowRowMenu(*order, {place.left, place.bottom});
    } else if (const UINT cancel =
                   IsOffered(RowCommand::Cancel, *order) ? RowCommand::Cancel : RowCommand::CancelOverseas;
               IsOffered(cancel, *order))
        RunCommand(cancel, *order);
    // Delete counts as taken even if neither cancel command is offered for the order.
    return true;
}

void CTradeReportPaneImpl::OnCancelTicked()
{
    // These are copies, so they stay valid if the rows change while the command runs.
    const std::vector<COrder> ticked = m_orders.GetRows().CollectCheckedOrders();
    RunOrderCommand(*this, RowCommand::Cancel, ticked, GetPlaces(ticked));
}

// A disabled button sends no command, so OnCancelTicked is not started from it while nothing is
// ticked.
void CTradeReportPaneImpl::UpdateButtons()
{
    EnableDlgItem(IDC_CANCEL_TICKED, m_orders.GetRows().IsAnyChecked());
}

void CTradeReportPaneImpl::OnRowButton(ReportButtonNotice* click, LRESULT*)
{
    if (const COrder* order = m_orders.GetOrder(click->pRow))
        RunCommand(click->command, *order);
}

void CTradeReportPaneImpl::OnFailureClicked(XTP_NM_REPORTRECORDITEM* click, LRESULT*)
{
    if (const COrder* order = m_orders.GetOrder(click->pRow))
        velTradeViewOpenErrMsg(this, *order);
}

// A double click opens the order's details, because most layouts have no room for a button.
void CTradeReportPaneImpl::OnRowDoubleClicked(XTP_NM_REPORTRECORDITEM* click, LRESULT*)
{
    const COrder* order = m_orders.GetOrder(click->pRow);
    // Nothing happens beside the columns, in a column that cannot be sorted, or when the order has
    // no details to offer.
    if (order && click->pColumn && click->pColumn->IsSortable() && IsOffered(RowCommand::Detail, *order))
        OpenDetail(*order);
}

void CTradeReportPaneImpl::OnRowRightClicked(XTP_NM_REPORTRECORDITEM* click, LRESULT*)
{
    if (const COrder* order = m_orders.GetOrder(click->pRow))
        ShowRowMenu(*order, click->pt);
}

void CTradeReportPaneImpl::RunCommand(UINT command, const COrder& order)
{
    // Quota sends the frame a new copy of the order. Nothing here deletes that copy: it is handed
    // over with the message.
    if (command == RowCommand::Detail)
        OpenDetail(order);
    else if (command == RowCommand::Quota)
        GetMainFrame(this)->GetFrameWindow().SendMessage(WM_TRADE_FRAME, static_cast<WPARAM>(TradeFrame::QuotaDetail),
                                                         ToParam(new COrder(order)));
    else
        RunOrderCommand(*this, command, {order}, GetPlaces({order}));
}

std::vector<CRect> CTradeReportPaneImpl::GetPlaces(const std::vector<COrder>& orders) const
{
    std::vector<CRect> places;
    if (m_accounts.GetCount() > 1)
        places.push_back(m_accounts.GetRectInParent());
    // Holds positions in the table's definition, not field values. If Product is at 1 and Price at
    // 4, for instance, it contains 1 and 4.
    std::vector<int> columns;
    for (int item = 0; const ReportColumn& column : m_orders.GetRows().GetDefinition().columns) {
        using enum ReportField;
        if (std::ranges::count(std::array{Product, Kind, Price, Ordered, Open}, column.field) > 0)
            columns.push_back(item);
        // Skipped columns count too, or the later positions would be too low.
        ++item;
    }
    // The orders may be copies, so each row is found by its order key and not by address.
    for (const COrder& order : orders)
        std::ranges::copy(m_orders.GetPlaces(*this, m_orders.GetRows().IndexOf(order.orderKey), columns),
                          std::back_inserter(places));
    return places;
}

void CTradeReportPaneImpl::ShowRowMenu(COrder order, CPoint screenPoint)
{
    using namespace RowCommand;
    CMenu menu;
    for (const UINT command : {Cancel, CancelOverseas, ChangeQuantity, ChangePrice, Detail, Quota}) {
        if (IsOffered(command, order))
            menu.AppendMenu(MF_STRING, command, LoadString(command));
    }
    // TPM_RETURNCMD gives back the chosen command instead of posting it. The result is 0 if the
    // user closes the menu without a choice or if no command was offered.
    const UINT chosen = menu.TrackPopupMenu(TPM_RETURNCMD | TPM_NONOTIFY, screenPoint.x, screenPoint.y, this);
    if (chosen != 0)
        RunCommand(chosen, order);
}

void CTradeReportPaneImpl::OpenDetail(const COrder& order)
{
    // The row has only the key to the full record. If the day no longer contains that order, no
    // window opens.
    if (const NyTP_QUERYORDER_RECORD* record = m_day.Find(order.orderKey))
        velTradeViewOpenDetail(this, *record);
}
