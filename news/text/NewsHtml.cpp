/*
 * Shows the text of a headline as a page and can hand it to the mail program. ShowNews asks the
 * quote service for the text and renders at once, even if there is none yet; OnQuoteEvent calls it
 * again when the text arrives. Render builds the page from m_item, m_text and m_look alone, so a
 * change of look needs no new request. Create must succeed first, because it registers the window
 * for the quote events.
 */
#include "news/text/NewsHtml.h"

#include "app/StockMgrUtil.h"
#include "app/symbols/SymbolText.h"
#include "modules/common/Exporting.h"
#include "modules/common/Messages.h"
#include "modules/quotes/Connection.h"
#include "modules/quotes/News.h"
#include "platform/dialogs/Dialog.h"
#include "platform/system/Launch.h"
#include "ui/html/Browser.h"
#include "web/HtmlViewWnd.h"
#include "web/WebAccess.h"

namespace {

constexpr UINT IDD_OPENING_MAIL = 245;

// Shown while the mail program comes up, so that nobody presses the button a second time for a second mail.
class CMailDlg : public CDialog {
public:
    explicit CMailDlg(CWnd* owner)
        : CDialog(IDD_OPENING_MAIL, owner)
    {
    }

protected:
    static constexpr UINT CLOSE_TIMER = 1, READING_MS = 700;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // OnPaint starts the time that the user has for reading. This is done only now because a busy desktop shows a
    // window late.
    void OnPaint()
    {
        // Each further paint starts the time anew, since SetTimer with the same ID replaces the
        // running timer.
        CDialog::OnPaint();
        SetTimer(CLOSE_TIMER, READING_MS);
    }
    // Ends the DoModal call in CNewsHtml::Mail.
    void OnTimer(UINT_PTR) { EndDialog(IDOK); }
};

const MessageMap CMailDlg::s_messages{&CDialog::s_messages,
                                      {{WM_PAINT, &CMailDlg::OnPaint}, {WM_TIMER, &CMailDlg::OnTimer}}};

}  // namespace

const MessageMap CNewsHtml::s_messages{&CVELHtmlCtrl::s_messages,
                                       {
                                           {WM_DESTROY, &CNewsHtml::OnDestroy},
                                           {WM_QUOTE_EVENT, &CNewsHtml::OnQuoteEvent},
                                           {WM_RBUTTONUP, &CNewsHtml::OnRButtonUp},
                                       }};

BOOL CNewsHtml::Create(CWnd* parent, UINT id)
{
    if (!CVELHtmlCtrl::Create(WS_CHILD | WS_VISIBLE, {}, parent, id))
        return FALSE;
    SetNoticeParent(true);
    // Brings the WM_QUOTE_EVENT messages that OnQuoteEvent waits for. OnDestroy takes the
    // registration back.
    GetStockMgr()->AddNotifyWnd(m_hWnd);
    return TRUE;
}

void CNewsHtml::SetLook(NewsPageLook look)
{
    // The exchange stores the new look and returns the old one. If they are equal, the page is not
    // loaded again.
    if (std::exchange(m_look, look) == look)
        return;
    // Loading the page anew loses the place where the user was reading, so it is noted before and
    // restored after.
    const CPoint position = GetScrollPosition();
    Render();
    ScrollTo(position);
}

void CNewsHtml::ShowNews(NewsItemPtr item)
{
    m_item = std::move(item);
    // While the text has not come, this is empty, and MakeNewsPage shows a note about loading
    // instead.
    m_text = m_item ? NyDGetNewsDetail(m_item->provider, m_item->date, m_item->sequence) : CString();
    Render();
}

void CNewsHtml::Mail()
{
    if (!m_item)
        return;
    const Path file = MakeMailPath(fmt::format("news-{}-{}-{}.htm", m_item->date, m_item->time, m_item->sequence));
    // The file must be complete before the mail program gets it. The dialog appears only if
    // MailFile succeeds.
    if (const Result<> written = WriteFileAtomically(file, MakeNewsFile(*m_item, m_text)); !written)
        ShowError(this, written.error());
    else if (MailFile(this, m_item->title, file))
        CMailDlg(this).DoModal();
}

void CNewsHtml::OnLinkClicked(const WebLink& link)
{
    if (link.kind == WebLink::Kind::Place) {
        CVELHtmlCtrl::OnLinkClicked(link);
    } else if (link.kind == WebLink::Kind::Event) {
        // Text that names no known symbol is ignored. The callback is posted, so it runs after
        // this handler has returned and may then change the page; the lambda holds its own copy of
        // the ID.
        if (const std::optional<CString> id = ResolveSymbolText(link.target))
            PostCall(m_hWnd, [this, id] { m_onSymbolClicked(*id); });
    } else if (!IEBrowser(link.target)) {
        // Reached only if IEBrowser returns false for the address.
        OpenDefaultBrowser(link.target);
    }
}

void CNewsHtml::OnDestroy()
{
    if (GetStockMgr())
        GetStockMgr()->RemoveNotifyWnd(m_hWnd);
    CVELHtmlCtrl::OnDestroy();
}

void CNewsHtml::OnQuoteEvent(int event, const NyDNotify* notice)
{
    if (!m_item)
        return;
    // Such events come for other headlines, too, so the notice must name the one shown.
    const bool hasCome = (event == NyDEvent::NewsText || event == NyDEvent::StockNewsText)
                         && m_item->IsNamedBy(notice->As<NewsDetail>());
    // If the line comes up while the text is still missing, ShowNews requests it again. A text
    // that is already there is kept.
    const bool isToBeAskedAgain =
        m_text.empty() && event == NyDEvent::SystemStatus && LineStatus::IsUp(notice->As<StatusDetail>().status);
    if (hasCome || isToBeAskedAgain)
        ShowNews(m_item);
}

void CNewsHtml::OnRButtonUp(UINT, CPoint point)
{
    const std::optional<WebLink> link = LinkAt(point);
    // Only links that resolve to a symbol get the menu. It opens at the cursor's place on the
    // screen, whereas `point` counts from the window's corner.
    if (const auto id = link && link->kind == WebLink::Kind::Event ? ResolveSymbolText(link->target) : std::nullopt)
        TrackSymbolMenu(*this, *id, GetCursorPos());
    else
        Default();
}

void CNewsHtml::Render()
{
    if (m_item)
        LoadHtml(MakeNewsPage(*m_item, m_text, m_look), MakeWebRequest(GetContentServerUrl()));
    else
        LoadHtml(MakeEmptyNewsPage(m_look), {});
}
