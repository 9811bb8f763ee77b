/*
 * Shows notices as popups in the corner of the screen and owns them until they close. Show builds
 * a popup, stores it with its notice in m_shown and only then displays it. Clicks come back
 * through OnPopupNotify, which finds the notice by its popup and posts the action to the stack's
 * own window, so that window must exist. Closed popups are also removed by a posted call.
 */
#include "frame/manager/NoticeStack.h"

#include "app/settings/VersionInfo.h"
#include "platform/controls/Edit.h"
#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"
#include "platform/notices/PopupPlacement.h"

namespace {

// Links are numbered upwards from 3, so an item's number less 3 is its index in the notice's
// links. Other items must stay below 3.
constexpr UINT CLOSE_ITEM = 2, FIRST_LINK_ITEM = 3;
constexpr UINT BODY_ID = 1;
constexpr int WIDTH = 360;
constexpr int MAX_TEXT_HEIGHT = 240;
constexpr std::size_t MAX_SHOWN = 12;

// DT_CALCRECT draws nothing; it only extends the rectangle to the height that the wrapped text
// needs at this width.
int HeightOf(cstr text, int width)
{
    CDC dc;
    dc.SetFont(GetThemeFont());
    CRect rect(0, 0, width, 0);
    dc.DrawText(text, &rect, DT_WORDBREAK | DT_CALCRECT);
    return rect.Height();
}

class CNoticePopup : public CXTPPopupControl {
public:
    // Sets a text that may be too long for `rect`. ShowLongText shows it as soon as the popup has a window.
    void SetLongText(const CRect& rect, cstr text)
    {
        m_longText = {.rect = rect, .caption = text};
        SetShowDelay(0);
    }

    void ShowLongText()
    {
        // Does nothing for a short text, or before the popup has a window to be the parent of the
        // edit control.
        if (m_longText.caption.empty() || !GetSafeHwnd())
            return;
        m_body.Create(WS_CHILD | WS_VISIBLE | WS_VSCROLL | ES_MULTILINE | ES_READONLY, m_longText.rect, this, BODY_ID);
        m_body.SetWindowText(m_longText.caption);
    }

private:
    CXTPPopupItem m_longText;
    CEdit m_body;
};

std::unique_ptr<CNoticePopup> MakePopup(const CNoticeStack::Notice& notice)
{
    using Kind = CXTPPopupItem::Kind;
    constexpr int edge = Measure::groupGap;
    constexpr int right = WIDTH - edge;
    auto popup = std::make_unique<CNoticePopup>();
    int top = edge;
    // Moves `top` down and returns the row just passed: from 100, a height of 20 gives the row 100
    // to 120. The order of the calls is therefore the order on the popup.
    const auto nextRow = [&](int height) {
        top += height;
        return CRect(edge, top - height, right, top);
    };

    const CRect head(edge, top, right - Measure::row, top + Measure::row);
    popup->AddItem({.rect = head, .caption = notice.title.empty() ? GetAppTitle() : notice.title, .bold = true});
    popup->AddItem({.rect = {head.right, head.top, right, head.bottom}, .kind = Kind::CloseButton, .id = CLOSE_ITEM});
    top = head.bottom + Measure::cellPadding;
    // Measured at the same width as the rows. A text up to 240 high becomes a plain item of its
    // own height; a longer one gets a box of 240 that scrolls.
    if (const int height = HeightOf(notice.text, right - edge); height <= MAX_TEXT_HEIGHT)
        popup->AddItem({.rect = nextRow(height), .caption = notice.text});
    else
        popup->SetLongText(nextRow(MAX_TEXT_HEIGHT), notice.text);
    top += Measure::cellPadding;
    for (UINT id = FIRST_LINK_ITEM; const CNoticeStack::Link& link : notice.links) {
        popup->AddItem({.rect = nextRow(Measure::row), .caption = link.caption, .kind = Kind::Link, .id = id++});
        popup->SetShowDelay(0);
    }
    if (notice.mustBeSeen)
        popup->SetShowDelay(0);
    // Set last, when `top` has passed all rows.
    popup->SetPopupSize({WIDTH, top + edge});
    return popup;
}

}  // namespace

const MessageMap CNoticeStack::s_messages{&CWnd::s_messages,
                                          {{XTPWM_POPUPCONTROL_NOTIFY, &CNoticeStack::OnPopupNotify}}};

void CNoticeStack::Show(const Notice& notice)
{
    // A new notice replaces earlier ones about the same subject. Subject 0 replaces none, so such
    // notices can stand side by side.
    if (notice.subject != 0)
        CloseThoseAbout(notice.subject);
    // At 12 the oldest notice is dropped, so the list never grows beyond that.
    if (m_shown.size() >= MAX_SHOWN)
        m_shown.erase(m_shown.begin());
    std::unique_ptr<CNoticePopup> made = MakePopup(notice);
    // The reference stays valid after the move, because only the pointer moves into m_shown and
    // not the popup.
    CNoticePopup& popup = *made;
    m_shown.push_back({std::move(made), notice});
    const PopupRank rank = notice.links.empty() ? PopupRank::GivesWay : PopupRank::Stays;
    ShowPopupInCorner(popup, this, notice.mustBeSeen ? PopupRank::MustBeSeen : rank);
    // Only now can the popup have the window that the edit control needs.
    popup.ShowLongText();
}

// Erasing an entry destroys its popup too, so it must not be called from within that popup's own
// message.
void CNoticeStack::CloseThoseAbout(int subject)
{
    std::erase_if(m_shown, [&](const Shown& shown) { return shown.notice.subject == subject; });
}

CString CNoticeStack::GetTextAbout(int subject) const
{
    const auto found =
        std::ranges::find_if(m_shown, [&](const Shown& shown) { return shown.notice.subject == subject; });
    // The oldest match counts; without one the text is empty.
    return found != m_shown.end() ? found->notice.text : CString();
}

// Handles a click on a notice, but only later: the popup must not be destroyed before this call has ended.
void CNoticeStack::OnPopupNotify(WPARAM code, LPARAM subject)
{
    if (code == XTP_PCN_ITEMCLICK) {
        const auto* item = reinterpret_cast<const CXTPPopupItem*>(subject);
        for (const Shown& shown : m_shown) {
            if (shown.popup.get() == item->popup && shown.notice.onClicked)
                PostCall(m_hWnd, shown.notice.onClicked);
            // A click on a link posts the link's action after the notice's own, if there is one.
            // Item 3 follows links[0].
            if (shown.popup.get() == item->popup && item->id >= FIRST_LINK_ITEM)
                PostCall(m_hWnd, shown.notice.links.at(item->id - FIRST_LINK_ITEM).follow);
        }
        item->popup->Hide();
        return;
    }
    // Each other code leads here. The state is tested when the posted call runs, so popups that
    // are still open then stay in the list.
    PostCall(m_hWnd, [this] {
        std::erase_if(m_shown, [](const Shown& shown) { return shown.popup->GetPopupState() == xtpPopupStateClosed; });
    });
}
