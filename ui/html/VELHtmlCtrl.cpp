/*
 * Hosts web pages inside a window and decides what they may hand to the rest of the program. The
 * base class calls the overrides here when a link is clicked, a script calls out, a file is wanted
 * or colours are needed. Their answers depend on a few flags and pointers set beforehand through
 * the setters. With m_tellsParent on, link clicks become messages to the parent window, which are
 * handled before the click returns.
 */
#include "ui/html/VELHtmlCtrl.h"

#include "modules/common/SingleDBChecker.h"
#include "modules/utility/TextUtil.h"
#include "platform/dialogs/FileDialog.h"
#include "platform/resources/Resources.h"
#include "platform/system/Launch.h"
#include "platform/windows/UserElsewhere.h"
#include "ui/html/HtmlExternal.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_PAGE_ASKS_FOR_FILE = 46835;  // 網頁 %s - 開啟舊檔

}  // namespace

const MessageMap CVELHtmlCtrl::s_messages{&CWebViewHost::s_messages,
                                          {
                                              {WM_LBUTTONDOWN, &CVELHtmlCtrl::OnLButtonDown},
                                              {WM_RBUTTONDOWN, &CVELHtmlCtrl::TakeFocus},
                                              {WM_RBUTTONUP, &CVELHtmlCtrl::OnRButtonUp},
                                          }};

BOOL CVELHtmlCtrl::CreateFromStatic(UINT id, CWnd* parent)
{
    CWnd* const place = parent->GetDlgItem(static_cast<int>(id));
    if (!place)
        return FALSE;
    // The rectangle must be read before the placeholder is destroyed; the new control then takes
    // over both its place and its id.
    const CRect rect = place->GetRectInParent();
    place->DestroyWindow();
    return Create(WS_CHILD | WS_VISIBLE | WS_TABSTOP, rect, parent, id);
}

void CVELHtmlCtrl::SetColorStyle(ThemeStyle style)
{
    m_colorStyle = style;
    Restyle();
}

// Only web and mail links are passed to the parent: a page must not open files or run commands of the program.
void CVELHtmlCtrl::OnLinkClicked(const WebLink& link)
{
    // Place links stay with the base class even when the parent is told. A link that passes none
    // of the three tests is dropped without a message.
    if (!m_tellsParent || link.kind == WebLink::Kind::Place)
        CWebViewHost::OnLinkClicked(link);
    else if (link.kind == WebLink::Kind::Event)
        TellParent(WM_HTML_EVENT_CLICKED, link.target);
    else if (IsExternalUrl(link.target))
        TellParent(WM_HTML_LINK_CLICKED, link.target);
}

// AskForFile names the page's site: otherwise the user could give a stranger what he has chosen for his bank.
// OFN_NEEDSBUTTON: a page's clicking game would get a file, when the list comes up where he keeps double-clicking.
std::optional<CString> CVELHtmlCtrl::AskForFile(bool allowsMany)
{
    return AskAlone(*this, [&] {
        const DWORD flags = OFN_NEEDSBUTTON | (allowsMany ? OFN_ALLOWMULTISELECT : 0);
        CFileDialog dialog(TRUE, "", "", flags, "", GetTopLevelWindow());
        dialog.SetTitle(Format(LoadString(IDS_PAGE_ASKS_FOR_FILE), HostOf(GetUrl())));
        // The user's presence is tested first, so no dialog opens if he is elsewhere. The explicit
        // length 1 keeps the NUL as separator, where a plain "\0" would count as empty: "a" and
        // "b" give three characters, a, NUL, b.
        return !IsUserElsewhere(*this) && dialog.DoModal() == IDOK
                   ? std::optional(Join(dialog.GetPathNames(), {"\0", 1}))
                   : std::nullopt;
    });
}

CString CVELHtmlCtrl::OnPageCall(cstr name, const std::vector<CString>& arguments)
{
    // The control does not own m_external, so the object must outlive it or be reset to null.
    // Without one, the script gets an empty string.
    return m_external ? m_external->Invoke(name, arguments) : CString();
}

Theme CVELHtmlCtrl::GetPageTheme(bool followsStyle) const
{
    const bool isPaper = m_countsOnPaper && !followsStyle;
    // White paper wins over a chosen style. m_colorStyle is dereferenced only when isPaper is
    // false, and then the condition has already shown that it is set.
    Theme theme = isPaper || m_colorStyle ? Theme::ForStyle(isPaper ? ThemeStyle::White : *m_colorStyle) : GetTheme();
    // Both colours are copied first, because the second OfTrend call still needs the old theme.up
    // after it has been overwritten.
    const COLORREF up = theme.up, down = theme.down;
    theme.up = CColorSet::OfTrend(true, up, down);
    theme.down = CColorSet::OfTrend(false, up, down);
    return theme;
}

void CVELHtmlCtrl::OnLButtonDown(UINT flags, CPoint point)
{
    CWebViewHost::OnLButtonDown(flags, point);
    TakeFocus();
}

void CVELHtmlCtrl::TakeFocus()
{
    if (!m_refusesFocus)
        SetFocus();
}

void CVELHtmlCtrl::OnRButtonUp(UINT, CPoint point)
{
    if (const std::optional<WebLink> link = LinkAt(point); m_tellsParent && link && link->kind == WebLink::Kind::Event)
        TellParent(WM_HTML_EVENT_RIGHT_CLICKED, link->target);
    else
        Default();
}

// SendMessage waits for the parent's handler, which keeps the pointer valid meanwhile; a posted
// message could arrive after the text is gone. A parent that needs the text later must copy it.
void CVELHtmlCtrl::TellParent(UINT message, cstr text) const
{
    ::SendMessage(HandleOf(GetParent()), message, reinterpret_cast<WPARAM>(text.c_str()));
}
