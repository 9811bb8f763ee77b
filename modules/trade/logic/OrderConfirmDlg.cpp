#include "modules/trade/logic/OrderConfirmDlg.h"

#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "modules/utility/TextUtil.h"
#include "platform/dialogs/MessageBox.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDD_ORDER_CONFIRMATION = 21100;
constexpr UINT IDC_ORDERS = 1100, IDC_COUNT = 1101;

constexpr UINT IDS_CONFIRM_CAPTION_BASE = 21160;  // one for each OrderAction
constexpr UINT IDS_CONFIRM_COLUMN_BASE = 21164;   // one for each Column
constexpr UINT IDS_CONFIRM_COUNT = 21172;         // 共 %d 筆

enum Column { Side, Product, Kind, Price, Quantity, Condition, Account, Amount, ColumnCount };

constexpr int mostRowsShown = 15;

}  // namespace

const MessageMap COrderConfirmDlg::s_messages{
    &CXTResizeDialog::s_messages,
    {
        {Notification{NM_CUSTOMDRAW, IDC_ORDERS}, &COrderConfirmDlg::OnCustomDraw},
    }};

COrderConfirmDlg::COrderConfirmDlg(const OrderArray& orders, OrderAction action, CWnd* owner)
    : CXTResizeDialog(IDD_ORDER_CONFIRMATION, owner)
    , m_orders(orders)
    , m_action(action)
{
}

BOOL COrderConfirmDlg::OnInitDialog()
{
    CXTResizeDialog::OnInitDialog();
    SetWindowText(LoadString(IDS_CONFIRM_CAPTION_BASE + static_cast<UINT>(m_action)));
    SetResize(IDC_ORDERS, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    SetResize(IDC_COUNT, SZ_BOTTOM_LEFT, SZ_BOTTOM_RIGHT);
    SetResize(IDOK, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
    SetResize(IDCANCEL, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
    FillList();
    FitToList();
    SetWindowPos(&wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);  // else a pinned trade window would hide it
    SetDlgItemText(IDC_COUNT, Format(LoadString(IDS_CONFIRM_COUNT), m_orders.GetSize()));
    GotoDlgCtrl(GetDlgItem(IDCANCEL));
    return FALSE;
}

void COrderConfirmDlg::DoDataExchange(CDataExchange* exchange)
{
    DDX_Control(exchange, IDC_ORDERS, m_list);
}

void COrderConfirmDlg::OnCustomDraw(NMLVCUSTOMDRAW* cell, LRESULT*)
{
    if (cell->iSubItem == Side)
        cell->clrText = m_orders.GetAt(cell->iItem)->GetNetSide() == NyT_BS::Buy ? GetTheme().up : GetTheme().sell;
}

void COrderConfirmDlg::FillList()
{
    const int columns = m_action == OrderAction::New ? ColumnCount : Amount;
    for (int column = 0; column < columns; ++column) {
        const bool isNumber = column == Price || column == Quantity || column == Amount;
        m_list.InsertColumn(column, LoadString(IDS_CONFIRM_COLUMN_BASE + column),
                            isNumber ? LVCFMT_RIGHT : LVCFMT_LEFT);
    }
    for (const COrder* order : m_orders) {
        const std::vector<CString> cells = CellsOf(*order);
        const int row = m_list.InsertItem(m_list.GetItemCount(), {});
        for (int column = 0; column < columns; ++column)
            m_list.SetItemText(row, column, cells[column]);
    }
    for (int column = 0; column < columns; ++column)
        m_list.SetColumnWidth(column, LVSCW_AUTOSIZE_USEHEADER);
}

// Nothing that is confirmed should lie out of sight.
void COrderConfirmDlg::FitToList()
{
    const CRect firstRow = m_list.GetItemRect(0), shown = m_list.GetClientRect();
    const int height = firstRow.top + firstRow.Height() * (std::min(m_orders.GetSize(), mostRowsShown) + 1);
    const CSize growth(std::max(m_list.GetHeaderCtrl()->GetTotalWidth() - shown.Width(), 0),
                       std::max(height - shown.Height(), 0));
    const CSize size = GetWindowRect().Size() + growth;
    SetWindowPos(nullptr, 0, 0, size.cx, size.cy, SWP_NOMOVE | SWP_NOZORDER);
    CenterWindow();
}

std::vector<CString> COrderConfirmDlg::CellsOf(const COrder& order) const
{
    using Words = CTradeFormatUtil;
    constexpr int kindWords = Words::TradeType | Words::CreditOrOffset;
    const bool isDerivative = COrderUtil::AccountKindOf(order.dealType) == AccountKind::Futures;
    const CString code = isDerivative ? CString() : GetSubstringBefore(order.prodId, ".") + " ";
    return {
        Words::GetSideString(order.GetNetSide()),
        code + order.FormatSymbolString(),
        isDerivative ? Words::FormatFutOptTypeString(order, order.bs, kindWords)
                     : Words::FormatStockTypeString(order, kindWords),
        Words::FormatPrice(order),
        QuantityOf(order),
        Words::GetCondString(order.cond),
        order.accountId,
        Words::FormatAmount(order, DealMgr()->EstimateAmount(order)),
    };
}

CString COrderConfirmDlg::QuantityOf(const COrder& order) const
{
    const auto text = [&](int quantity) { return CTradeFormatUtil::FormatQuantity(order, quantity); };
    if (m_action == OrderAction::New && order.vol >= order.GetVolUnit() && order.GetVolUnit() > 1)
        return fmt::format("{} ({})", text(order.vol), CTradeFormatUtil::FormatShares(order.vol));
    if (m_action == OrderAction::New || order.curVol == 0)
        return text(order.vol);
    return m_action == OrderAction::Quantity ? CString(text(order.curVol) + " → " + text(order.vol))
                                             : text(order.curVol - order.matchVol);
}

bool COrderDialogs::Confirm(const OrderArray& orders, OrderAction action, CWnd* owner, std::stop_token withdrawn)
{
    COrderConfirmDlg dialog(orders, action, owner);
    const std::stop_callback decline(withdrawn, [&] { dialog.EndDialog(IDCANCEL); });
    return dialog.DoModal() == IDOK;
}

void COrderDialogs::ShowProblem(cstr text, CWnd* owner)
{
    MessageBox(owner, text, "", MB_OK | MB_ICONEXCLAMATION);
}
