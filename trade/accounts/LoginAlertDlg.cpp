#include "trade/accounts/LoginAlertDlg.h"

#include "modules/common/Messages.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"

namespace {

constexpr UINT IDD_SETTLEMENTS = 25533;
constexpr int IDC_TEXT = 711, IDC_QUERY = 741;

constexpr UINT IDS_TITLE = 51440;         // 交割款提醒
constexpr UINT IDS_NONE = 51441;          // 查無交割款資料
constexpr UINT IDS_FETCHING = 20532;      // 資料擷取中...
constexpr UINT IDS_TIMED_OUT = 20533;     // 送出逾時
constexpr UINT IDS_NO_RESULT = 20534;     // 系統錯誤-無法取得結果
constexpr UINT IDS_ACCOUNT = 20535;       // 帳號：%s
constexpr UINT IDS_LISTED_DAY = 20536;    // 證券 交割日期：%s
constexpr UINT IDS_EMERGING_DAY = 20537;  // 興櫃 交割日期：%s
constexpr UINT IDS_NOTHING_DUE = 20538;   // 您今日沒有應收付交割款
constexpr UINT IDS_TO_RECEIVE = 20539;    // 應收付交割款：應收 %s 元
constexpr UINT IDS_TO_PAY = 20540;        // 應收付交割款：應付 %s 元

constexpr UINT WAIT_TIMER = 1, LONGEST_WAIT_MS = 60'000;
constexpr int LISTED = 1;

CString FormatSettlement(pugi::xml_node record)
{
    const int date = record.attribute("PayDate").as_int();
    const CString day =
        Format(LoadString(record.attribute("Type").as_int() == LISTED ? IDS_LISTED_DAY : IDS_EMERGING_DAY),
               fmt::format("{:04}/{:02}/{:02}", YearOf(date), MonthOf(date), DayOf(date)));
    const long long balance = record.attribute("Net").as_llong() - record.attribute("Net2").as_llong();
    const UINT textId = balance == 0 ? IDS_NOTHING_DUE : balance > 0 ? IDS_TO_RECEIVE : IDS_TO_PAY;
    return day + " " + Format(LoadString(textId), ConvertNumber(std::to_string(std::abs(balance))));
}

}  // namespace

CString FormatSettlements(cstr accountText, cstr pageXml)
{
    CXmlDoc page;
    if (!page.LoadString(pageXml) || page.GetRootNodeName() != "Info" || !page.GetRoot().child("Data"))
        return {};
    std::vector<CString> lines{Format(LoadString(IDS_ACCOUNT), accountText)};
    for (const pugi::xml_node record : page.GetRoot().child("Data").children()) {
        if (record.type() == pugi::node_element)
            lines.push_back(FormatSettlement(record));
    }
    if (lines.size() == 1)
        lines.push_back(LoadString(IDS_NONE));
    return Join(lines, "\n");
}

const MessageMap LoginAlertDlg::s_messages{&CDialog::s_messages,
                                           {
                                               {Command{IDC_QUERY}, &LoginAlertDlg::OnQueryButton},
                                               {WM_TRADE_REQUEST_DONE, &LoginAlertDlg::OnRequestResult},
                                               {WM_TIMER, &LoginAlertDlg::OnTimer},
                                           }};

LoginAlertDlg::LoginAlertDlg(CWnd* owner)
    : CDialog(IDD_SETTLEMENTS, owner)
{
}

BOOL LoginAlertDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    SetWindowText(LoadString(IDS_TITLE));
    GotoDlgCtrl(GetDlgItem(IDOK));
    OnQueryButton();
    return FALSE;
}

void LoginAlertDlg::OnQueryButton()
{
    m_blocks.clear();
    m_queue.clear();
    std::ranges::copy_if(DealMgr()->GetAccounts(), std::back_inserter(m_queue),
                         [](const AccInfo& account) { return account.kind == AccountKind::Securities; });
    GetDlgItem(IDOK)->SetFocus();
    EnableDlgItem(IDC_QUERY, false);
    SetDlgItemText(IDC_TEXT, LoadString(IDS_FETCHING));
    QueryNext();
}

void LoginAlertDlg::OnRequestResult(WPARAM, LPARAM cookie)
{
    const std::optional<TSResultPtr> taken = m_query.TakeResult(cookie);
    if (!taken)
        return;
    KillTimer(WAIT_TIMER);
    const TSResultPtr& result = *taken;
    const std::optional<CString> page = result ? NyTPResult_MIXQueryData(*result) : std::nullopt;
    if (!page)
        return EndWithError(result ? CDealMgr::GetErrorText(result.get()) : LoadString(IDS_NO_RESULT));
    if (const CString block = FormatSettlements(m_queue.front().displayText, *page); !block.empty())
        m_blocks.push_back(block);
    m_queue.pop_front();
    QueryNext();
}

void LoginAlertDlg::OnTimer()
{
    KillTimer(WAIT_TIMER);
    m_query.Cancel();
    EndWithError(LoadString(IDS_TIMED_OUT));
}

// Queries the first account in m_queue, after dropping those for which no request can be sent.
void LoginAlertDlg::QueryNext()
{
    for (; !m_queue.empty(); m_queue.pop_front()) {
        ITSObject* const service = DealMgr()->GetTSObject();
        if (m_query.Start(service, NyTPRequest_MIXQueryData(service, "eTransMoney"), m_queue.front(), {m_hWnd})) {
            SetTimer(WAIT_TIMER, LONGEST_WAIT_MS);
            return;
        }
    }
    SetDlgItemText(IDC_TEXT, Join(m_blocks, "\n\n"));
    EnableDlgItem(IDC_QUERY, true);
}

void LoginAlertDlg::EndWithError(cstr text)
{
    ShowMessageBox(this, text, MB_ICONERROR);
    EndDialog(IDCANCEL);
}
