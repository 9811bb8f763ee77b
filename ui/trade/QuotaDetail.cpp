/*
 * Shows, in a modal dialog, what an account holds of one product and then the credit it has used.
 * Query checks the account and the product, and Ask starts a request on m_query and stores the
 * method that takes its answer. WM_TRADE_REQUEST_DONE brings the answer to OnRequestDone, which
 * passes it to that method or shows an error. OnHoldings fills the list and starts the second
 * request, so the credit is asked for only after the holdings have arrived. Enter runs the same
 * path again for the symbol in the edit field.
 */
#include "ui/trade/QuotaDetail.h"

#include "modules/quotes/Directory.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/WindowQuery.h"
#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"
#include "platform/dialogs/XTResizeDialog.h"
#include "platform/resources/Resources.h"
#include "ui/report/ReportHeaders.h"
#include "ui/report/ValueCells.h"
#include "ui/report/VeltReportCtrl.h"
#include "ui/trade/ViewHost.h"

namespace {

constexpr UINT IDD_QUOTA_DETAIL = 46600;
constexpr int IDC_ACCOUNT = 1151, IDC_STATE = 1152, IDC_SYMBOL = 1121, IDC_PLACE = 665, IDC_LINES = 6947;

constexpr UINT IDS_KIND = 37503;            // 類別
constexpr UINT IDS_CASH = 37153;            // 現股
constexpr UINT IDS_MARGIN = 37158;          // 融資
constexpr UINT IDS_SHORT = 37159;           // 融券
constexpr UINT IDS_ODD = 37146;             // 零股
constexpr UINT IDS_BUY = 37143;             // 買進
constexpr UINT IDS_SELL = 37144;            // 賣出
constexpr UINT IDS_ORDERED = 37255;         // 委託
constexpr UINT IDS_FILLED = 39001;          // 成交
constexpr UINT IDS_HELD = 46600;            // 庫存(股)
constexpr UINT IDS_YESTERDAY = 46601;       // 昨日
constexpr UINT IDS_TODAY = 46602;           // 今日
constexpr UINT IDS_ASKING = 46603;          // 查詢中...
constexpr UINT IDS_NO_ACCOUNT = 46604;      // 沒有可查詢的證券帳號。
constexpr UINT IDS_NO_CREDIT = 46605;       // 此帳號未開立信用交易。
constexpr UINT IDS_CREDIT_USED = 46606;     // 帳號已用融資金額 %s 元，融券保證金 %s 元
constexpr UINT IDS_NOT_A_STOCK = 46607;     // 請輸入證券商品。
constexpr UINT IDS_NO_CREDIT_DATA = 46608;  // 查無信用交易資料。

constexpr const char* creditPage = "eCredit";

// ShowHolding takes these names by position, so their order must be that of the groups in
// NyTP_HOLDING.
constexpr UINT groupNames[HoldingGroup::Count] = {IDS_CASH, IDS_MARGIN, IDS_SHORT, IDS_ODD};

// Columns next to each other with the same groupId belong under one heading: items 1 and 2 are
// yesterday and today below IDS_HELD.
constexpr PelmFieldReport SharesColumn(int item, UINT groupId, UINT captionId)
{
    return {.item = item, .captionId = captionId, .width = 90, .alignment = DT_RIGHT, .groupId = groupId};
}

// The item numbers are the positions at which ShowHolding adds the cells: the name first, then the
// six numbers.
constexpr PelmFieldReport columns[] = {
    {.item = 0, .captionId = IDS_KIND, .width = 60},
    SharesColumn(1, IDS_HELD, IDS_YESTERDAY),
    SharesColumn(2, IDS_HELD, IDS_TODAY),
    SharesColumn(3, IDS_BUY, IDS_ORDERED),
    SharesColumn(4, IDS_BUY, IDS_FILLED),
    SharesColumn(5, IDS_SELL, IDS_ORDERED),
    SharesColumn(6, IDS_SELL, IDS_FILLED),
};

// False also for an unknown product and for one without a trade id, because OnHoldings selects the
// holding by that id.
bool IsSecurity(cstr id)
{
    const SharedAttr attr = NyDGetBaseAttr(id);
    return attr && attr->type != SymbolType::Futures && attr->type != SymbolType::Option
           && !NyDGetTradeID(id).IsEmpty();
}

class CQuotaDetailDlg : public CXTResizeDialog {
public:
    CQuotaDetailDlg(CWnd* owner, const COrder& order, CTradeServiceInterface& symbols)
        : CXTResizeDialog(IDD_QUOTA_DETAIL, owner)
        , m_order(order)
        , m_symbols(symbols)
    {
    }

private:
    using AnswerHandler = void (CQuotaDetailDlg::*)(const ITSResult&);

    BOOL OnInitDialog() override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    LRESULT OnRequestDone(WPARAM, LPARAM cookie);

    // First asks for the holdings, then for the credit.
    void Query();
    void OnHoldings(const ITSResult& answer);
    void OnCredit(const ITSResult& answer);

    // Looked up by id at each use, so no pointer to the service is kept between requests.
    ITSObject* GetService() const { return DealMgr()->GetTSObject(m_order.serviceId); }
    void Ask(const TSRequestPtr& request, AnswerHandler handler);
    void ShowHolding(const NyTP_HOLDING& holding);
    void ShowState(cstr text) { SetDlgItemText(IDC_STATE, text); }

    // A copy: OnOK changes its product, and the caller's order stays as it was.
    COrder m_order;
    CTradeServiceInterface& m_symbols;
    CVeltReportCtrl m_lines;
    // Filled by Query. Both requests are sent with it, and OnHoldings reads from it whether there
    // is a credit account.
    AccInfo m_account;
    CWindowQuery m_query;
    // Belongs to the request that m_query last started.
    AnswerHandler m_handler = nullptr;
};

const MessageMap CQuotaDetailDlg::s_messages{&CXTResizeDialog::s_messages,
                                             {
                                                 {WM_TRADE_REQUEST_DONE, &CQuotaDetailDlg::OnRequestDone},
                                             }};

BOOL CQuotaDetailDlg::OnInitDialog()
{
    CXTResizeDialog::OnInitDialog();
    SetDlgItemText(IDC_ACCOUNT, m_order.accountText.IsEmpty() ? m_order.accountId : m_order.accountText);
    SetDlgItemText(IDC_SYMBOL, Trimmed(NyDGetTradeID(m_order.prodId) + " " + m_order.FormatSymbolString()));
    // The placeholder from the dialog template only supplies the rectangle for the list.
    ShowDlgItem(IDC_PLACE, false);
    m_lines.Create(WS_VISIBLE | WS_BORDER, GetDlgItemRect(IDC_PLACE), this, IDC_LINES);
    CCustomReportHeader::InitHeader(m_lines, columns);
    m_lines.GetColumns()->GetAt(0)->SetAutoSize(true);
    Query();
    return TRUE;
}

// Does not call the base class, so Enter looks up the symbol and leaves the window open. If no
// symbol is resolved, the former result stays.
void CQuotaDetailDlg::OnOK()
{
    if (const auto symbol = m_symbols.ResolveSymbol(GetDlgItem(IDC_SYMBOL), this, {})) {
        m_order.prodId = symbol->id;
        Query();
    }
}

LRESULT CQuotaDetailDlg::OnRequestDone(WPARAM, LPARAM cookie)
{
    // Without a result for this cookie nothing is shown. A null result or a code other than 0 is
    // shown as an error. The local keeps the answer alive while its handler runs, as OnHoldings
    // starts the next request on the same m_query.
    const std::optional<TSResultPtr> answer = m_query.TakeResult(cookie);
    if (answer && *answer && (*answer)->GetResultCode() == 0)
        (this->*m_handler)(**answer);
    else if (answer)
        ShowState(CDealMgr::GetErrorText(answer->get()));
    return 0;
}

void CQuotaDetailDlg::Query()
{
    // Cancelling and clearing come before the checks, so that a message about the new symbol never
    // stands beside the rows of the former one.
    m_query.Cancel();
    m_lines.ResetContent();
    // Must precede Ask, which sends m_account.
    if (!CDealMgr::BuildRequestAccInfo(GetService(), m_account, m_order.accountId, {}, AccountKind::Securities))
        return ShowState(LoadString(IDS_NO_ACCOUNT));
    if (!IsSecurity(m_order.prodId))
        return ShowState(LoadString(IDS_NOT_A_STOCK));
    Ask(NyTPRequest_QueryHolding(GetService()), &CQuotaDetailDlg::OnHoldings);
}

void CQuotaDetailDlg::OnHoldings(const ITSResult& answer)
{
    const auto holdings = NyTPResult_QueryHolding(answer, {NyDGetTradeID(m_order.prodId)});
    if (!holdings)
        return ShowState(CDealMgr::GetErrorText(nullptr));
    // An empty list is a valid answer: the account holds none of this product. The default holding
    // still gives each group its row.
    ShowHolding(holdings->empty() ? NyTP_HOLDING() : holdings->front());
    // The rows just added stay; only the second request is left out.
    if (!m_account.hasCredit)
        return ShowState(LoadString(IDS_NO_CREDIT));
    Ask(NyTPRequest_MIXQueryData(GetService(), creditPage), &CQuotaDetailDlg::OnCredit);
}

void CQuotaDetailDlg::OnCredit(const ITSResult& answer)
{
    CXmlDoc page;
    const bool isRead = static_cast<bool>(page.LoadString(NyTPResult_MIXQueryData(answer).value_or("")));
    // In pugixml a child of a missing node is an empty node, so a page without Data or Row needs
    // no check of its own here.
    const pugi::xml_node row = page.GetRoot().child("Data").child("Row");
    const auto loans = CXmlUtil::GetValue(row, "Info0"), pledges = CXmlUtil::GetValue(row, "Info1");
    if (!isRead || !loans || !pledges)
        return ShowState(LoadString(IDS_NO_CREDIT_DATA));
    // The order of the arguments is that of the two %s in the text: loans, then the deposit for
    // short sales.
    ShowState(Format(LoadString(IDS_CREDIT_USED), ConvertNumber(*loans), ConvertNumber(*pledges)));
}

void CQuotaDetailDlg::Ask(const TSRequestPtr& request, AnswerHandler handler)
{
    // If the request can't start, m_handler keeps its former value. It is set only after Start, so
    // this relies on the answer arriving later as a message, not within the call.
    if (!m_query.Start(GetService(), request, m_account, {m_hWnd}))
        return ShowState(CDealMgr::GetErrorText(nullptr));
    m_handler = handler;
    ShowState(LoadString(IDS_ASKING));
}

void CQuotaDetailDlg::ShowHolding(const NyTP_HOLDING& holding)
{
    for (int group = 0; const HoldingSlots& slots : holding.groups) {
        CXTPReportRecord& line = *m_lines.AddRecord(std::make_unique<CXTPReportRecord>());
        line.AddItem<CXTPReportRecordItemText>(LoadString(groupNames[group++]));
        // The order must match items 1 to 6 of `columns`; a swap would put numbers below the wrong
        // heading.
        for (const int shares :
             {slots.yesterday, slots.today, slots.buyOrdered, slots.bought, slots.sellOrdered, slots.sold})
            line.AddItem<CReportRecordItemNumber>(shares);
    }
    // Added records appear only once the report has been populated.
    m_lines.Populate();
}

}  // namespace

void velTradeViewQuotaDetail(CWnd* owner, const COrder& order, CTradeServiceInterface& symbols)
{
    // DoModal returns when the window is closed, so the reference to `symbols` that the dialog
    // keeps is valid for its whole life.
    CQuotaDetailDlg(owner, order, symbols).DoModal();
}
