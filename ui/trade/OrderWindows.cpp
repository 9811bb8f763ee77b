/*
 * Shows modal windows that report on orders or ask about them. The detail window copies the order
 * and its details from the query record, fills its list from that copy, and listens for trade
 * notices from OnInitDialog until OnDestroy. A notice that brings more details replaces the copy
 * and rebuilds the list; others change nothing. The two message boxes hold no state.
 */
#include "ui/trade/OrderWindows.h"

#include "modules/common/Messages.h"
#include "modules/trade/TradeNotice.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "platform/dialogs/XTResizeDialog.h"
#include "ui/report/ReportHeaders.h"
#include "ui/report/ValueCells.h"
#include "ui/report/VeltReportCtrl.h"

namespace {

constexpr UINT IDD_ORDER_DETAIL = 23700;
constexpr int IDC_ORDER = 1151, IDC_PLACE = 665, IDC_LINES = 6947;

constexpr UINT IDS_LAPSED = 21143;      // 委託失效
constexpr UINT IDS_ERROR_CODE = 37438;  // 錯誤代碼
constexpr UINT IDS_ERROR_TEXT = 37439;  // 錯誤訊息
constexpr UINT IDS_TIME = 51003;        // 時間
constexpr UINT IDS_ACTION = 37508;      // 動作
constexpr UINT IDS_PRICE = 37507;       // 價格
constexpr UINT IDS_QUANTITY = 37506;    // 數量
constexpr UINT IDS_MESSAGE = 42058;     // 訊息
constexpr UINT IDS_ORDERED = 37255;     // 委託
constexpr UINT IDS_FILLED = 39001;      // 成交
constexpr UINT IDS_RESIZED = 37251;     // 改量
constexpr UINT IDS_CANCELLED = 37250;   // 刪單
constexpr UINT IDS_REPRICED = 59311;    // 改價
constexpr UINT IDS_REFUSED = 41412;     // 委託失敗

constexpr int mostPriceDecimals = 4;

// The item numbers are positions in a record, so AddLine has to add its items in this same order.
constexpr PelmFieldReport detailColumns[] = {
    {.item = 0, .captionId = IDS_TIME, .width = 170},
    {.item = 1, .captionId = IDS_ACTION, .width = 80},
    {.item = 2, .captionId = IDS_PRICE, .width = 90, .alignment = DT_RIGHT},
    {.item = 3, .captionId = IDS_QUANTITY, .width = 90, .alignment = DT_RIGHT},
    {.item = 4, .captionId = IDS_MESSAGE, .width = 120},
};

CString GetActionWord(int action)
{
    switch (action) {
    case DetailAction::New: return LoadString(IDS_ORDERED);
    case DetailAction::Fill: return LoadString(IDS_FILLED);
    case DetailAction::Quantity: return LoadString(IDS_RESIZED);
    case DetailAction::Cancel: return LoadString(IDS_CANCELLED);
    case DetailAction::Price: return LoadString(IDS_REPRICED);
    case DetailAction::Refused: return LoadString(IDS_REFUSED);
    default: return {};
    }
}

class COrderDetailDlg : public CXTResizeDialog {
public:
    COrderDetailDlg(CWnd* owner, const NyTP_QUERYORDER_RECORD& record)
        : CXTResizeDialog(IDD_ORDER_DETAIL, owner)
        , m_details(record.details)
    {
        m_order.ImportQueryResData(record);
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    BOOL OnInitDialog() override
    {
        CXTResizeDialog::OnInitDialog();
        SetDlgItemText(IDC_ORDER, m_order.orderNo + "  " + CTradeFormatUtil::GetSideString(m_order.bs) + "  "
                                      + m_order.FormatSymbolString());
        // This control marks the place for the list in the dialog template. It is hidden, and the
        // list takes over its rectangle.
        ShowDlgItem(IDC_PLACE, false);
        m_lines.Create(WS_VISIBLE | WS_BORDER | WS_TABSTOP, GetDlgItemRect(IDC_PLACE), this, IDC_LINES);
        CCustomReportHeader::InitHeader(m_lines, detailColumns);
        m_lines.GetColumns()->GetAt(std::size(detailColumns) - 1)->SetAutoSize(true);
        ShowLines();
        SetResize(IDC_LINES, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
        SetResize(IDOK, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
        // Registered last, so that a notice finds the list created and filled.
        TradeHub()->AddNotifyWnd(m_hWnd);
        return TRUE;
    }

    void OnDestroy() { TradeHub()->RemoveNotifyWnd(m_hWnd); }

    void OnTradeNotice()
    {
        const auto record = COrderUtil::FindRecord(m_order);
        // Details are taken to be added and not removed, so their number shows whether there is
        // news: with 3 lines on show, a record with 3 is ignored and one with 4 is taken over.
        if (!record || record->details.size() <= m_details.size())
            return;
        // AddLine reads the reason and the legs from m_order, so it must be as new as the details.
        m_order.ImportQueryResData(*record);
        m_details = record->details;
        ShowLines();
    }

    // Builds all lines anew, because a reason that has come later also changes the wording of
    // earlier ones. The list shows the new records only after Populate.
    void ShowLines()
    {
        m_lines.GetRecords()->RemoveAll();
        for (const NyTP_ORDER_DETAIL& detail : m_details)
            AddLine(detail);
        m_lines.Populate();
    }

    void AddLine(const NyTP_ORDER_DETAIL& detail)
    {
        CXTPReportRecord& line = *m_lines.AddRecord(std::make_unique<CXTPReportRecord>());
        // A price of 0 stands for none, except in a fill of two legs, whose net price can really
        // be 0.
        const bool hasPrice = detail.price != 0 || (m_order.HasTwoLegs() && detail.action == DetailAction::Fill);
        line.AddItem<CXTPReportRecordItemDateTime>(COrderUtil::ConvertTime(detail.date, detail.time));
        // The broker gives a reason for a refusal, and for a cancel that the customer has not asked for.
        const bool hasReason = !m_order.codeText.empty()
                               && (detail.action == DetailAction::Refused || detail.action == DetailAction::Cancel);
        // A cancel with a reason is shown as lapsed, one without as an ordinary cancel.
        line.AddItem<CXTPReportRecordItemText>(
            hasReason && detail.action == DetailAction::Cancel ? LoadString(IDS_LAPSED) : GetActionWord(detail.action));
        line.AddItem<CReportRecordItemNumber>(hasPrice ? detail.price : CReportRecordItemNumber::INVALID,
                                              mostPriceDecimals)
            ->SetTrimValue(true);
        // The item keeps the plain number as its value, while the caption shows the formatted
        // quantity.
        line.AddItem<CReportRecordItemNumber>(detail.quantity)
            ->SetCaption(CTradeFormatUtil::FormatQuantity(m_order, detail.quantity));
        // The order holds one reason for its whole history, so lines other than a refusal or a
        // cancel stay empty here.
        line.AddItem<CXTPReportRecordItemText>(hasReason ? m_order.codeText : CString());
    }

    COrder m_order;
    std::vector<NyTP_ORDER_DETAIL> m_details;  // a copy, because the order may change while this window is open
    CVeltReportCtrl m_lines;
};

const MessageMap COrderDetailDlg::s_messages{&CXTResizeDialog::s_messages,
                                             {
                                                 {WM_TRADE_NOTICE, &COrderDetailDlg::OnTradeNotice},
                                                 {WM_DESTROY, &COrderDetailDlg::OnDestroy},
                                             }};

}  // namespace

// Code and text are taken from the same source. A report with code 0 still counts if it has a
// text.
void velTradeViewOpenErrMsg(CWnd* owner, const COrder& order)
{
    // True if a report from the broker contains the error. Otherwise the order could not be sent.
    const bool byReport = order.code != 0 || !order.codeText.IsEmpty();
    ShowMessageBox(owner,
                   fmt::format("{}:{}\n{}:{}", LoadString(IDS_ERROR_CODE), byReport ? order.code : order.resultCode,
                               LoadString(IDS_ERROR_TEXT), byReport ? order.codeText : order.resultText),
                   MB_ICONERROR);
}

void velTradeViewOpenDetail(CWnd* owner, const NyTP_QUERYORDER_RECORD& record)
{
    COrderDetailDlg(owner, record).DoModal();
}

bool AskAbout(CWnd* owner, cstr question, const std::vector<CString>& things)
{
    constexpr int mostLines = 15;
    CString text = question + "\n";
    // With 20 things, the first 15 are listed and the line below gives 20, the full count, not the
    // 5 left out.
    for (int line = 0; line < std::min<int>(mostLines, std::ssize(things)); ++line)
        text += "\n" + things[line];
    if (std::ssize(things) > mostLines)
        text += fmt::format("\n... ({})", things.size());
    // No is the default button, and a result other than Yes counts as no.
    return ShowMessageBox(owner, text, MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2 | MB_NAMEDANSWERS) == IDYES;
}
