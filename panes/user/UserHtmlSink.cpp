#include "panes/user/UserHtmlSink.h"

#include "panekit/framework/PaneFrame.h"
#include "panes/user/UserPaneModeData.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_SEARCH_COMMAND = 62902;  // gosearch

bool IsFilterName(cstr name)
{
    return name == "WarrantSearch" || name == "WarrantSearchHK";
}

}  // namespace

void CUserHtmlSink::NavigateToLink()
{
    NavigateUrl(GetSettings().m_linkAddr);
}

void CUserHtmlSink::OnPageCommand(cstr text)
{
    if (text == LoadString(IDS_SEARCH_COMMAND))
        SendSymbolList(text);
}

void CUserHtmlSink::SendSymbolList(cstr symbols)
{
    PostCall(GetSafeHwnd(), [this, symbols] {
        if (IPageView* page = m_pane.GetPageViewWnd(); page && IsWindowVisible())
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

// The right button is the pane's; with Ctrl it is the page's.
BOOL CUserHtmlSink::PreTranslateMessage(MSG* message)
{
    const bool isRightButton = message->message >= WM_RBUTTONDOWN && message->message <= WM_RBUTTONDBLCLK;
    if (!isRightButton || IsKeyDown(VK_CONTROL))
        return CHtmlViewWnd::PreTranslateMessage(message);
    if (message->message == WM_RBUTTONUP)
        m_pane.SendMessage(WM_CONTEXTMENU, 0, MAKELPARAM(message->pt.x, message->pt.y));
    return TRUE;
}

void CUserHtmlSink::OnDocumentComplete(bool)
{
    // The page takes the keyboard only where its pane has it already: the user may be typing elsewhere.
    const CPaneFrame* frame = m_pane.GetPaneFrame();
    const CWnd* focus = GetFocus();
    if (frame && frame->IsActiveFrame() && IsWindowVisible() && focus && focus->IsChild(this))
        GetHtmlCtrl().SetFocusToDocument();
}

CUserPaneModeData& CUserHtmlSink::GetSettings() const
{
    return m_pane.GetSettings<CUserPaneModeData>();
}
