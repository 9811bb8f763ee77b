/*
 * Shows account data as web pages in two dialogs that share no state. The equity query either
 * returns a plug-in request, whose answer ShowResult turns into a table through EquityTextToHtml,
 * or points its page at a web address and returns null. The page of orders or fills works with two
 * flags: notices mark it outdated, and LoadIfOutdated loads it once it is visible and neither
 * loading nor resting. The end of a load starts the rest timer, and both that timer and painting
 * lead back to LoadIfOutdated, so a notice that comes in between is served later.
 */
#include "trade/queries/PageViews.h"

#include "app/UrlMacros.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/UrlReplace.h"
#include "modules/utility/TextUtil.h"
#include "modules/xml/XmlDoc.h"
#include "platform/core/Encoding.h"
#include "platform/resources/Resources.h"
#include "trade/web/TradeWebLogin.h"

namespace {

constexpr UINT IDD_EQUITY = 396, IDD_EMPTY_VIEW = 11053;
constexpr UINT IDS_LOADING = 40000;        // 資料讀取中..
constexpr UINT IDS_NOT_LOGGED_IN = 47431;  // 您尚未登入
constexpr int IDC_UNUSED_FILTER = 678, IDC_PAGE = 6938;

constexpr int equityViewSetting = 5206;
constexpr std::string_view plugInPagePrefix = "page:";

constexpr UINT_PTR equityTimer = 1;
constexpr UINT equityAgeMs = 10'000;

// This has the same number as equityTimer without a clash, because timer IDs count per window and
// the two timers belong to different dialogs.
constexpr UINT_PTR restTimer = 1;
// pixelsPerMsOfRest: a page is not loaded again for one millisecond per so many pixels of its height. This is about ten
// times as long as its layout takes.
constexpr int pixelsPerMsOfRest = 16;

}  // namespace

// A line becomes two cells only if it has exactly two words. A title with a space in it makes
// three words with its amount, so that line spans both columns.
CString EquityTextToHtml(cstr text)
{
    CString rows;
    for (cstr line : Split(text, '\n', EmptyParts::Skip)) {
        const std::vector<CString> words = Split(Trimmed(line), ' ', EmptyParts::Skip);
        const auto isNumber = [](cstr word) { return word.find_first_not_of("-.0123456789") == CString::npos; };
        // No row has been written yet, so this is the first line that isn't empty. Only there is a
        // second word tried as a date; further down, the same digits are an amount.
        const bool isHeading = rows.empty();
        if (const int date = words.size() == 2 ? ToInt(words[1]) : 0; isHeading && IsValidDate(date))
            rows = fmt::format("<tr><td>{}</td><td align=right>{}</td></tr>", EscapeHtml(words[0]),
                               CTime(date, 0).Format("%Y/%m/%d"));
        else if (!isHeading && words.size() == 2 && isNumber(words[1]))
            rows += fmt::format("<tr><td>{}</td><td align=right><b>{}</b></td></tr>", EscapeHtml(words[0]),
                                ConvertNumber(words[1]));
        else
            rows += fmt::format("<tr><td colspan=2>{}</td></tr>", EscapeHtml(line));
    }
    return "<table width=320 cellpadding=3>" + rows + "</table>";
}

const MessageMap CModeViewFutOptPrivilege2::s_messages{&CAccountQueryDlg::s_messages,
                                                       {{WM_TIMER, &CModeViewFutOptPrivilege2::OnTimer}}};

CModeViewFutOptPrivilege2::CModeViewFutOptPrivilege2()
    : CAccountQueryDlg(IDD_EQUITY, {AccountKind::Futures})
{
}

// Returns null for a web address: m_page loads it by itself, and there is no request whose answer
// could reach ShowResult.
TSRequestPtr CModeViewFutOptPrivilege2::MakeRequest(ITSObject* service)
{
    using enum IActReportConfig::ViewField;
    const CActReportConfig& config = *GetActReportConfig(DealMgr()->GetActServiceTSID());
    const CString address = ExpandUrlMacros(config.GetViewSettingText(equityViewSetting, Address));
    if (address.starts_with(plugInPagePrefix))
        return NyTPRequest_MIXQueryData(service, address.substr(plugInPagePrefix.size()));

    // Web sites know the user by his securities account. If there is one with the same number as the chosen account,
    // the address gets that one.
    AccInfo account = *GetSelectedAccount();
    // Replacing `account` inside the loop doesn't disturb the comparison, since both accounts have
    // the same number. If none matches, the chosen account stays.
    for (const AccInfo& other : DealMgr()->GetAccounts()) {
        if (other.kind == AccountKind::Securities && other.accountId == account.accountId)
            account = other;
    }
    const CString url =
        CUrlReplace::UrlReplace(account, address, config.GetViewSettingText(equityViewSetting, Parameter));
    m_page.SetHtmlUrl(url.empty() ? CString("about:blank") : url);
    return nullptr;
}

bool CModeViewFutOptPrivilege2::ShowResult(const ITSResult& result)
{
    const std::optional<CString> xml = NyTPResult_MIXQueryData(result);
    CXmlDoc document;
    if (!xml || !document.LoadString(*xml))
        return false;
    // The position is read before the new text replaces the page and is set again afterwards.
    // Otherwise the timed queries would keep taking the reader away from the place he had scrolled
    // to.
    const CPoint scrolled = m_page.GetScrollPosition();
    m_page.LoadHtml(EquityTextToHtml(Trimmed(document.GetRoot().child("Data").text().get())), {});
    m_page.ScrollTo(scrolled);
    return true;
}

void CModeViewFutOptPrivilege2::ShowNothing(cstr reason)
{
    m_page.SetHtmlText("<p align=center>" + EscapeHtml(reason) + "</p>");
}

BOOL CModeViewFutOptPrivilege2::OnInitDialog()
{
    ShowDlgItem(IDC_UNUSED_FILTER, false);
    m_page.CreateFromStatic(IDC_CONTENT, this);
    SetTimer(equityTimer, equityAgeMs);
    return CAccountQueryDlg::OnInitDialog();
}

void CModeViewFutOptPrivilege2::OnTimer(UINT_PTR)
{
    // A tick during a running query is dropped, so requests don't pile up when an answer takes
    // longer than the ten seconds between ticks.
    if (HasAnswer() && !IsQuerying())
        Query(Asker::Program);
}

const MessageMap CModeViewHtmlDlg::s_messages{&CDialog::s_messages,
                                              {
                                                  {WM_DESTROY, &CModeViewHtmlDlg::OnDestroy},
                                                  {WM_SIZE, &CModeViewHtmlDlg::OnSize},
                                                  {WM_TIMER, &CModeViewHtmlDlg::OnTimer},
                                                  {WM_TRADE_ACCOUNTS, &CModeViewHtmlDlg::OnTradeAccounts},
                                                  {WM_TRADE_QUERIED, &CModeViewHtmlDlg::OnQueryBroadcast},
                                                  {WM_TRADE_NOTICE, &CModeViewHtmlDlg::OnTradeNotice},
                                              }};

BOOL CModeViewHtmlDlg::Create(CWnd* parent)
{
    return CDialog::Create(IDD_EMPTY_VIEW, parent);
}

BOOL CModeViewHtmlDlg::PreTranslateMessage(MSG* message)
{
    // F5 acts like a notice: the posted message has window 0, which OnQueryBroadcast accepts. If
    // the page is loading or resting, the key takes effect afterwards.
    if (message->message == WM_KEYDOWN && message->wParam == VK_F5)
        PostMessage(WM_TRADE_QUERIED);
    return CWnd::PreTranslateMessage(message);
}

BOOL CModeViewHtmlDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    // Set before the first load, so that its end isn't missed. A page 16,000 pixels high rests for
    // 16,000 / 16 = 1000 ms.
    m_wndHtml.m_onLoaded = [this](bool) {
        m_isResting = true;
        SetTimer(restTimer, m_wndHtml.GetContentSize().cy / pixelsPerMsOfRest);
    };
    m_wndHtml.Create(WS_CHILD | WS_VISIBLE, GetClientRect(), this, IDC_PAGE);
    TradeHub()->AddNotifyWnd(m_hWnd);
    OnQueryBroadcast(0, 0);
    return FALSE;
}

void CModeViewHtmlDlg::OnDestroy()
{
    TradeHub()->RemoveNotifyWnd(m_hWnd);
    CDialog::OnDestroy();
}

void CModeViewHtmlDlg::OnSize(UINT type, int cx, int cy)
{
    // WM_SIZE can arrive before OnInitDialog has created the page, hence the check of its window.
    if (type != SIZE_MINIMIZED && cx > 0 && cy > 0 && m_wndHtml.GetSafeHwnd())
        m_wndHtml.MoveWindow(GetClientRect());
}

void CModeViewHtmlDlg::OnTradeAccounts(TradeAccounts news, const char* tsid)
{
    // News other than Back load a page at once, without the checks in LoadIfOutdated.
    if (news == TradeAccounts::Back)
        return OnQueryBroadcast(0, 0);
    m_wndHtml.SetHtmlText(LoadString(IDS_LOADING));
    LoadPage(tsid, news == TradeAccounts::Others);
}

// Loads the page again after a notice that orders may have changed. `window` is 0 then; queries by other windows change
// nothing here.
void CModeViewHtmlDlg::OnQueryBroadcast(WPARAM window, LPARAM)
{
    if (window != 0)
        return;
    m_isOutdated = true;
    if (!IsWindowVisible())
        m_wndHtml.SetHtmlText(LoadString(IDS_LOADING));  // an old page would be taken for the current one
    LoadIfOutdated();
}

void CModeViewHtmlDlg::OnTimer(UINT_PTR)
{
    // A Windows timer repeats until it is killed, but a rest ends only once.
    KillTimer(restTimer);
    m_isResting = false;
    LoadIfOutdated();
}

// Loads the page if it is outdated and visible. A running load is never stopped: with frequent notices no page would
// ever appear.
void CModeViewHtmlDlg::LoadIfOutdated()
{
    if (m_isOutdated && !m_isResting && IsWindowVisible() && !m_wndHtml.IsLoading()) {
        // Cleared before the load begins. A notice that arrives during the load sets it again, and
        // the page is loaded once more after its rest.
        m_isOutdated = false;
        LoadPage(DealMgr()->GetActServiceTSID(), DealMgr()->TradeConnState() >= ConnState::In);
    }
}

void CModeViewHtmlDlg::Page::Paint(CDC& dc)
{
    CHtmlMessageWnd::Paint(dc);
    // The load is posted, because starting it here would replace the page while it is being
    // painted.
    if (auto* view = static_cast<CModeViewHtmlDlg*>(GetParent()); view->m_isOutdated)
        PostCall(view->m_hWnd, [view] { view->LoadIfOutdated(); });
}

void CModeViewHtmlDlg::LoadPage(cstr tsid, bool isLoggedIn)
{
    using enum CActReportConfig::Extra;
    const CActReportConfig* config = GetActReportConfig(tsid);
    const CString address =
        config ? ExpandUrlMacros(config->GetExtraConfig(isLoggedIn ? m_pageKind : Logout).value_or("")) : CString();
    // The page for users who aren't logged in is opened with its plain address; a ticket is added
    // only further down, after a login.
    if (!isLoggedIn || !config)
        return address.empty() ? m_wndHtml.SetHtmlText(LoadString(IDS_NOT_LOGGED_IN)) : m_wndHtml.SetHtmlUrl(address);
    if (address.empty())
        return m_wndHtml.SetHtmlText("");
    m_wndHtml.Renew({AddWebTicket(address, tsid, m_pageKind == QueryOrder ? 1 : 2)});
}
