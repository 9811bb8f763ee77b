#include "panes/user/UserHtmlSink.h"

#include "panekit/framework/PaneFrame.h"
#include "panes/user/UserPaneModeData.h"
#include "platform/drawing/Scoped.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/html/PageTitle.h"
#include "ui/style/ColorSet.h"
#include "web/WebAccess.h"

namespace {

constexpr UINT IDS_SEARCH_COMMAND = 62902;  // gosearch
constexpr int hostHeight = 22;

bool IsFilterName(cstr name)
{
    return name == "WarrantSearch" || name == "WarrantSearchHK";
}

}  // namespace

const MessageMap CUserHtmlSink::s_messages{&CHtmlViewWnd::s_messages, {{WM_PAINT, &CUserHtmlSink::OnPaint}}};

void CUserHtmlSink::NavigateToLink()
{
    StartAt(GetSettings().m_linkAddr);
}

void CUserHtmlSink::StartAt(cstr address)
{
    m_trail.clear();
    NavigateUrl(address);
}

// FollowLink stays in the pane, also on the way to another server: a page of its own would take the place of all panes,
// and of what the user has typed there.
void CUserHtmlSink::FollowLink(cstr url)
{
    m_trail.push_back(GetHtmlCtrl().GetUrl());
    NavigateUrl(url);
}

BOOL CUserHtmlSink::CanGoBack() const
{
    const auto isElsewhere = [this](cstr url) { return url != GetHtmlCtrl().GetUrl(); };
    return CHtmlViewWnd::CanGoBack() || std::ranges::any_of(m_trail, isElsewhere);
}

void CUserHtmlSink::GoBack()
{
    if (CHtmlViewWnd::CanGoBack())
        return CHtmlViewWnd::GoBack();
    GetHtmlCtrl().AskToLeave([this] {
        while (m_trail.back() == GetHtmlCtrl().GetUrl())
            m_trail.pop_back();
        const CString url = m_trail.back();
        m_trail.pop_back();
        LoadAgain(url);
    });
}

void CUserHtmlSink::OnPageCommand(cstr text)
{
    if (text == LoadString(IDS_SEARCH_COMMAND))
        SendSymbolList(text);
}

void CUserHtmlSink::SendSymbolList(cstr symbols)
{
    PostCall(GetSafeHwnd(), [this, symbols] {
        if (auto* page = FindAncestor<IPageView>(); page && IsWindowVisible())
            SendList(page->GetViewWindow(), CListID(ListType::Symbols, ""), symbols);
    });
}

void CUserHtmlSink::SetPaneValue(cstr name, cstr value)
{
    if (IsFilterName(name) && !value.empty())
        GetSettings().m_filterParam = value;
}

CString CUserHtmlSink::GetPaneValue(cstr name)
{
    return IsFilterName(name) ? GetSettings().m_filterParam : CString();
}

// A right click opens the pane's menu; with Ctrl, the web page's. A page of another site hears it as well: otherwise
// 貼上 would go to the field before.
BOOL CUserHtmlSink::PreTranslateMessage(MSG* message)
{
    const bool isRightButton = message->message >= WM_RBUTTONDOWN && message->message <= WM_RBUTTONDBLCLK;
    if (!isRightButton || IsKeyDown(VK_CONTROL) || !m_foreignHost.empty())
        return CHtmlViewWnd::PreTranslateMessage(message);
    if (message->message == WM_RBUTTONUP)
        GetPane().SendMessage(WM_CONTEXTMENU, 0, MAKELPARAM(message->pt.x, message->pt.y));
    return TRUE;
}

void CUserHtmlSink::MoveHtmlCtrl(int cx, int cy)
{
    const int top = m_foreignHost.empty() ? 0 : std::min(hostHeight, cy);
    GetHtmlCtrl().MoveWindow(0, top, cx, cy - top);
}

void CUserHtmlSink::OnDocumentComplete(bool)
{
    // The web page gets the focus only if its pane has it already: else the user may be typing elsewhere.
    const auto* frame = FindAncestor<CPaneFrame>();
    const CWnd* focus = GetFocus();
    if (frame && frame->IsActiveFrame() && IsWindowVisible() && focus && focus->IsChild(this))
        GetHtmlCtrl().SetFocusToDocument();
}

CPaneWnd& CUserHtmlSink::GetPane() const
{
    return *FindAncestor<CPaneWnd>();
}

CUserPaneModeData& CUserHtmlSink::GetSettings() const
{
    return GetPane().GetSettings<CUserPaneModeData>();
}

void CUserHtmlSink::OnPaint()
{
    CPaintDC dc(this);
    const CColorSet& colors = *GetFrameColorSet(this);
    dc.FillSolidRect(GetClientRect(), colors.GetColor(Color::BG));
    const ScopedFont font(dc, GetThemeFont());
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(colors.GetColor(Color::Text));
    CRect line(Measure::cellPadding, 0, GetClientRect().right - Measure::cellPadding, hostHeight);
    // DT_RIGHT: if the host is too long, its end is shown, which tells who owns it.
    const UINT side = dc.GetTextExtent(m_foreignHost).cx > line.Width() ? DT_RIGHT : DT_LEFT;
    dc.DrawText(m_foreignHost, &line, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | side);
}

void CUserHtmlSink::OnPageMoved(cstr from, int visits)
{
    if (visits > 0)
        m_trail.push_back(from);
    else
        m_trail.resize(std::max<std::ptrdiff_t>(0, std::ssize(m_trail) + visits));
}

void CUserHtmlSink::OnPageBegun()
{
    CHtmlViewWnd::OnPageBegun();
    const CString& url = GetHtmlCtrl().GetUrl();
    if (std::exchange(m_foreignHost, ForeignHostOf(url) + MarkOfPage(url)) == m_foreignHost)
        return;
    OnSize();
    Invalidate();
}
