#include "ui/trade/QuotaDetail.h"

#include "modules/quotes/Directory.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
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
constexpr UINT ID_FIRST_QUERY = 46600;

constexpr UINT IDS_KIND = 37503;          // 類別
constexpr UINT IDS_CASH = 37153;          // 現股
constexpr UINT IDS_MARGIN = 37158;        // 融資
constexpr UINT IDS_SHORT = 37159;         // 融券
constexpr UINT IDS_ODD = 37146;           // 零股
constexpr UINT IDS_BUY = 37143;           // 買進
constexpr UINT IDS_SELL = 37144;          // 賣出
constexpr UINT IDS_ORDERED = 37255;       // 委託
constexpr UINT IDS_FILLED = 39001;        // 成交
constexpr UINT IDS_HELD = 46600;          // 庫存(股)
constexpr UINT IDS_YESTERDAY = 46601;     // 昨日
constexpr UINT IDS_TODAY = 46602;         // 今日
constexpr UINT IDS_ASKING = 46603;        // 查詢中...
constexpr UINT IDS_NO_ACCOUNT = 46604;    // 沒有可查詢的證券帳號。
constexpr UINT IDS_NO_CREDIT = 46605;     // 此帳號未開立信用交易。
constexpr UINT IDS_CREDIT_USED = 46606;   // 帳號已用融資金額 %s 元，融券保證金 %s 元
constexpr UINT IDS_NOT_A_STOCK = 46607;   // 請輸入證券商品。
constexpr UINT IDS_NO_CREDIT_DATA = 46608;  // 查無信用交易資料。

constexpr const char* creditPage = "eCredit";

constexpr UINT groupNames[HoldingGroup::Count] = {IDS_CASH, IDS_MARGIN, IDS_SHORT, IDS_ODD};

constexpr PelmFieldReport SharesColumn(int item, UINT groupId, UINT captionId)
{
    return {.item = item, .captionId = captionId, .width = 90, .alignment = DT_RIGHT, .groupId = groupId};
}

constexpr PelmFieldReport columns[] = {
    {.item = 0, .captionId = IDS_KIND, .width = 60},
    SharesColumn(1, IDS_HELD, IDS_YESTERDAY),
    SharesColumn(2, IDS_HELD, IDS_TODAY),
    SharesColumn(3, IDS_BUY, IDS_ORDERED),
    SharesColumn(4, IDS_BUY, IDS_FILLED),
    SharesColumn(5, IDS_SELL, IDS_ORDERED),
    SharesColumn(6, IDS_SELL, IDS_FILLED),
};

class CQuotaDetailDlg : public CXTResizeDialog {
public:
    CQuotaDetailDlg(CWnd* owner, const COrder& order, CTradeServiceInterface& symbols)
        : CXTResizeDialog(IDD_QUOTA_DETAIL, owner)
        , m_order(order)
        , m_symbols(symbols)
    {
    }

private:
    BOOL OnInitDialog() override;
    void OnOK() override;
    void OnCancel() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void Query();
    CString AskAndShow();  // answers the line below the table
    TSResultPtr Ask(const TSRequestPtr& request, const AccInfo& account);
    CString AskForCredit(ITSObject* service, const AccInfo& account);
    void ShowHolding(const NyTP_HOLDING& holding);

    COrder m_order;
    CTradeServiceInterface& m_symbols;
    CVeltReportCtrl m_lines;
    TSRequestPtr m_runningRequest;
    bool m_isCancelled = false;
};

const MessageMap CQuotaDetailDlg::s_messages{&CXTResizeDialog::s_messages,
                                             {
                                                 {Command{ID_FIRST_QUERY}, &CQuotaDetailDlg::Query},
                                             }};

BOOL CQuotaDetailDlg::OnInitDialog()
{
    CXTResizeDialog::OnInitDialog();
    SetDlgItemText(IDC_ACCOUNT, m_order.accountText.IsEmpty() ? m_order.accountId : m_order.accountText);
    SetDlgItemText(IDC_SYMBOL, Trimmed(NyDGetTradeID(m_order.prodId) + " " + m_order.FormatSymbolString()));
    ShowDlgItem(IDC_PLACE, false);
    m_lines.Create(WS_VISIBLE | WS_BORDER, GetDlgItemRect(IDC_PLACE), this, IDC_LINES);
    CCustomReportHeader::InitHeader(m_lines, columns);
    m_lines.GetColumns()->GetAt(0)->SetAutoSize(true);
    PostMessage(WM_COMMAND, ID_FIRST_QUERY);  // once the window is in sight
    return TRUE;
}

void CQuotaDetailDlg::OnOK()
{
    if (m_runningRequest)
        return;
    if (const auto symbol = m_symbols.ResolveSymbol(GetDlgItem(IDC_SYMBOL), this, {})) {
        m_order.prodId = symbol->id;
        Query();
    }
}

void CQuotaDetailDlg::OnCancel()
{
    m_isCancelled = true;
    if (m_runningRequest)
        m_runningRequest->Cancel();
    CXTResizeDialog::OnCancel();
}

void CQuotaDetailDlg::Query()
{
    m_lines.ResetContent();
    SetDlgItemText(IDC_STATE, LoadString(IDS_ASKING));
    SetDlgItemText(IDC_STATE, AskAndShow());
}

CString CQuotaDetailDlg::AskAndShow()
{
    ITSObject* const service = DealMgr()->GetTSObject(m_order.serviceId);
    AccInfo account;
    if (!CDealMgr::BuildRequestAccInfo(service, account, m_order.accountId, {}, AccountKind::Securities))
        return LoadString(IDS_NO_ACCOUNT);
    const SharedAttr attr = NyDGetBaseAttr(m_order.prodId);
    const CString code = NyDGetTradeID(m_order.prodId);
    if (!attr || attr->type == SymbolType::Futures || attr->type == SymbolType::Option || code.IsEmpty())
        return LoadString(IDS_NOT_A_STOCK);

    const TSResultPtr answer = Ask(NyTPRequest_QueryHolding(service), account);
    const auto holdings = answer ? NyTPResult_QueryHolding(*answer, {code}) : std::nullopt;
    if (!holdings)
        return CDealMgr::GetErrorText(answer.get());
    ShowHolding(holdings->empty() ? NyTP_HOLDING() : holdings->front());
    return account.hasCredit ? AskForCredit(service, account) : LoadString(IDS_NO_CREDIT);
}

TSResultPtr CQuotaDetailDlg::Ask(const TSRequestPtr& request, const AccInfo& account)
{
    if (m_isCancelled || !request || request->SetAccountInfo(account) < 0)
        return nullptr;
    m_runningRequest = request;
    const TSResultPtr answer = DealMgr()->HandleRequest(request);
    m_runningRequest = nullptr;
    return answer;
}

CString CQuotaDetailDlg::AskForCredit(ITSObject* service, const AccInfo& account)
{
    const TSResultPtr answer = Ask(NyTPRequest_MIXQueryData(service, creditPage), account);
    const auto page = answer ? NyTPResult_MIXQueryData(*answer) : std::nullopt;
    CXmlDoc document;
    if (!page)
        return CDealMgr::GetErrorText(answer.get());
    if (!document.LoadString(*page))
        return LoadString(IDS_NO_CREDIT_DATA);
    const pugi::xml_node row = document.GetRoot().child("Data").child("Row");
    const auto loans = CXmlUtil::GetValue(row, "Info0"), pledges = CXmlUtil::GetValue(row, "Info1");
    if (!loans || !pledges)
        return LoadString(IDS_NO_CREDIT_DATA);
    return Format(LoadString(IDS_CREDIT_USED), ConvertNumber(*loans), ConvertNumber(*pledges));
}

void CQuotaDetailDlg::ShowHolding(const NyTP_HOLDING& holding)
{
    for (int group = 0; const HoldingSlots& slots : holding.groups) {
        CXTPReportRecord& line = *m_lines.AddRecord(std::make_unique<CXTPReportRecord>());
        line.AddItem<CXTPReportRecordItemText>(LoadString(groupNames[group++]));
        for (const int shares :
             {slots.yesterday, slots.today, slots.buyOrdered, slots.bought, slots.sellOrdered, slots.sold})
            line.AddItem<CReportRecordItemNumber>(shares);
    }
    m_lines.Populate();
}

}  // namespace

void velTradeViewQuotaDetail(CWnd* owner, const COrder& order, CTradeServiceInterface& symbols)
{
    CQuotaDetailDlg(owner, order, symbols).DoModal();
}
