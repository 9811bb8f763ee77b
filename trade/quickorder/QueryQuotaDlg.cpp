#include "trade/quickorder/QueryQuotaDlg.h"

#include "app/FrameMgrInterface.h"
#include "app/MainFrameInterface.h"
#include "modules/quotes/Connection.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/ControlLook.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"

namespace {

constexpr UINT IDD_QUOTA = 9766;
constexpr UINT IDS_DATA_TIME = 37459;  // 資料時間
constexpr UINT IDS_NO_QUOTA = 22620;   // 查無額度資料

struct QuotaRow {
    UINT titleId, firstCaptionId;
    std::array<const char*, CQueryQuotaWnd::valuesInRow> fields;
    COLORREF StyleTokens::*tint;
};

constexpr QuotaRow quotaRows[CQueryQuotaWnd::rowCount] = {
    {51494, 51495, {"DayQuota", "UsedQuota", "RemainQuota"}, &StyleTokens::label},
    {51293, 51498, {"OT1TradeQuota", "OT1UsedQuota", "OT1RemainQuota"}, &StyleTokens::up},
    {51294, 51498, {"OT2TradeQuota", "OT2UsedQuota", "OT2RemainQuota"}, &StyleTokens::down},
};

constexpr int tintPercent = 20, tableGap = 8;

const CTradeWindows::Registration<CQueryQuotaDlg> registration{TradeWindowKind::Quota};

// Formats a time for display. `stated`: "yyyymmdd hhmmss"; empty for the current time.
CString MomentText(CString stated)
{
    if (stated.size() != std::string_view("yyyymmdd hhmmss").size())
        stated = fmt::format("{:08} {:06}", NyDGetServerDate(), std::max(NyDGetServerTime(), 0));
    return stated.insert(4, "/").insert(7, "/").insert(13, ":").insert(16, ":");
}

}  // namespace

const MessageMap CQueryQuotaWnd::s_messages{&CWnd::s_messages,
                                            {
                                                {WM_PAINT, &CQueryQuotaWnd::OnPaint},
                                            }};

void CQueryQuotaWnd::ShowValues(Values values)
{
    m_values = std::move(values);
    ShowFailure({});
}

void CQueryQuotaWnd::ShowFailure(cstr text)
{
    m_failure = text;
    Invalidate(FALSE);
}

void CQueryQuotaWnd::OnPaint()
{
    CPaintDC dc(this);
    const CRect client = GetClientRect();
    dc.SetBkMode(TRANSPARENT);
    dc.FillSolidRect(client, m_failure.empty() ? GetTheme().line : GetTheme().panel);
    if (!m_failure.empty()) {
        dc.SetTextColor(GetTheme().state);
        dc.DrawText(m_failure, client, DT_CELL | DT_CENTER);
        return;
    }
    const auto edge = [&](int row) { return 1 + (client.Height() - 1) * row / rowCount; };
    for (int row = 0; row < rowCount; ++row)
        DrawRow(dc, row, {1, edge(row), client.right, edge(row + 1)});
}

void CQueryQuotaWnd::DrawRow(CDC& dc, int row, CRect rect) const
{
    const Theme& theme = GetTheme();
    const COLORREF tinted = MixColors(theme.panel, theme.*quotaRows[row].tint, tintPercent);
    const auto drawCell = [&](const CRect& cell, cstr text, COLORREF ground, ThemeFont font) {
        dc.FillSolidRect({cell.left, cell.top, cell.right - 1, cell.bottom - 1}, ground);
        dc.SetFont(GetThemeFont(font));
        dc.DrawText(text, cell, DT_CELL | DT_CENTER);
    };
    dc.SetTextColor(theme.ink);
    drawCell(TakeLeft(rect, rect.Width() / (valuesInRow + 1)), LoadString(quotaRows[row].titleId), tinted,
             ThemeFont::Text);
    for (int index = 0; index < valuesInRow; ++index) {
        const CRect cell = TakeLeft(rect, rect.Width() / (valuesInRow - index));
        const int middle = cell.CenterPoint().y;
        drawCell({cell.left, cell.top, cell.right, middle}, LoadString(quotaRows[row].firstCaptionId + index), tinted,
                 ThemeFont::Text);
        drawCell({cell.left, middle, cell.right, cell.bottom}, m_values[row * valuesInRow + index], theme.field,
                 ThemeFont::Figures);
    }
}

const MessageMap CQueryQuotaDlg::s_messages{&CTopMostDlg::s_messages,
                                            {
                                                {Command{Query}, &CQueryQuotaDlg::RunQuery},
                                                {ControlEvent{CBN_SELCHANGE, Accounts}, &CQueryQuotaDlg::ClearValues},
                                                {WM_TRADE_REQUEST_DONE, &CQueryQuotaDlg::OnAnswer},
                                            }};

void CQueryQuotaDlg::ShowOver(CWnd& frame)
{
    if (!m_hWnd && !Create(IDD_QUOTA, GetFrameMgr() ? &GetFrameMgr()->GetManagerWindow() : &frame))
        return;
    if (IsWindowVisible() && !IsIconic())
        return void(ShowWindow(SW_HIDE));
    FillAccounts();
    CenterWindow(&frame);
    ShowWindow(IsIconic() ? SW_RESTORE : SW_SHOW);
}

void CQueryQuotaDlg::Open(IMainFrame& frame)
{
    ShowOver(frame.GetFrameWindow());
}

void CQueryQuotaDlg::OnTradeAccounts(cstr, TradeAccounts news)
{
    if (news == TradeAccounts::Gone)
        ClearValues();
}

BOOL CQueryQuotaDlg::OnInitDialog()
{
    CTopMostDlg::OnInitDialog();
    const CRect accounts = GetDlgItemRect(Accounts), close = GetDlgItemRect(IDOK);
    m_table.Create(nullptr, "", WS_CHILD | WS_VISIBLE,
                   {accounts.left, accounts.bottom + tableGap, close.right, close.top - tableGap}, this, Table);
    ApplyTopMost(true);
    return TRUE;
}

void CQueryQuotaDlg::OnOK()
{
    ClearValues();
    CTopMostDlg::OnOK();
}

void CQueryQuotaDlg::RunQuery()
{
    ClearValues();
    const int chosen = GetDlgItemAs<CComboBox>(Accounts)->GetCurSel();
    ITSObject* service = DealMgr()->GetTSObject();
    NyTP_ACCOUNT_INFO account;
    if (chosen < 0
        || !CDealMgr::BuildRequestAccInfo(service, account, m_accountIds[chosen], {}, AccountKind::Securities))
        return m_table.ShowFailure(COrderUtil::OrderCheckErrorString(ORDER_NO_ACCOUNT));
    const TSRequestPtr request = NyTPRequest_MIXQueryData(service, "eQueryQuota", {"0"});
    if (!m_query.Start(service, request, account, {m_hWnd}))
        return m_table.ShowFailure(CDealMgr::GetErrorText(nullptr));
    EnableDlgItem(Query, false);
}

void CQueryQuotaDlg::ClearValues()
{
    m_query.Cancel();
    EnableDlgItem(Query, true);
    SetDlgItemText(Heading, "");
    m_table.ShowValues({});
}

void CQueryQuotaDlg::OnAnswer(WPARAM, LPARAM cookie)
{
    const std::optional<TSResultPtr> taken = m_query.TakeResult(cookie);
    if (!taken)
        return;
    const TSResultPtr& result = *taken;
    EnableDlgItem(Query, true);
    if (const std::optional<CString> xml = result ? NyTPResult_MIXQueryData(*result) : std::nullopt; !xml)
        m_table.ShowFailure(CDealMgr::GetErrorText(result.get()));
    else if (!ShowResultXml(*xml))
        m_table.ShowFailure(LoadString(IDS_NO_QUOTA));
}

// Lists the securities accounts. If they are still the same, the figures shown are kept.
void CQueryQuotaDlg::FillAccounts()
{
    std::vector<AccInfo> accounts = DealMgr()->GetAccounts();
    std::erase_if(accounts, [](const AccInfo& account) { return account.kind != AccountKind::Securities; });
    if (std::ranges::equal(accounts, m_accountIds, {}, &AccInfo::accountId))
        return;
    ClearValues();
    CComboBox& box = *GetDlgItemAs<CComboBox>(Accounts);
    box.ResetContent();
    m_accountIds.clear();
    for (const AccInfo& account : accounts) {
        box.AddString(account.displayText);
        m_accountIds.push_back(account.accountId);
    }
    box.SetCurSel(0);
}

// Shows the quotas from the broker's answer. If that contains several records, the last one counts.
bool CQueryQuotaDlg::ShowResultXml(cstr xml)
{
    CXmlDoc page;
    const pugi::xml_node record =
        page.LoadString(xml) ? page.GetRoot().select_node("Data/Row[last()]").node() : pugi::xml_node();
    if (!record)
        return false;
    CQueryQuotaWnd::Values values;
    for (auto value = values.begin(); const QuotaRow& row : quotaRows) {
        for (const char* field : row.fields)
            *value++ = ConvertNumber(CXmlUtil::GetValue(record, field).value_or(""));
    }
    m_table.ShowValues(values);
    SetDlgItemText(Heading, fmt::format("{} [{}]", LoadString(IDS_DATA_TIME),
                                        MomentText(CXmlUtil::GetValue(record, "DataTime").value_or(""))));
    return true;
}
