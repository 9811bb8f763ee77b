#include "frame/manager/NoticeStack.h"

#include "app/settings/VersionInfo.h"
#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"
#include "platform/notices/PopupPlacement.h"

namespace {

constexpr UINT CLOSE_ITEM = 2, FIRST_LINK_ITEM = 3;
constexpr int WIDTH = 360;
constexpr int MAX_TEXT_HEIGHT = 240;
constexpr std::size_t MAX_SHOWN = 12;

int HeightOf(cstr text, int width)
{
    CDC dc;
    dc.SetFont(GetThemeFont());
    CRect rect(0, 0, width, 0);
    dc.DrawText(text, &rect, DT_WORDBREAK | DT_CALCRECT);
    return std::min(rect.Height(), MAX_TEXT_HEIGHT);
}

std::unique_ptr<CXTPPopupControl> MakePopup(const CNoticeStack::Notice& notice)
{
    using Kind = CXTPPopupItem::Kind;
    constexpr int edge = Measure::groupGap;
    constexpr int right = WIDTH - edge;
    auto popup = std::make_unique<CXTPPopupControl>();
    int top = edge;
    const auto nextRow = [&](int height) {
        top += height;
        return CRect(edge, top - height, right, top);
    };

    const CRect head(edge, top, right - Measure::row, top + Measure::row);
    popup->AddItem({.rect = head, .caption = notice.title.empty() ? GetAppTitle() : notice.title, .bold = true});
    popup->AddItem({.rect = {head.right, head.top, right, head.bottom}, .kind = Kind::CloseButton, .id = CLOSE_ITEM});
    top = head.bottom + Measure::cellPadding;
    popup->AddItem(
        {.rect = nextRow(HeightOf(notice.text, right - edge) + Measure::cellPadding), .caption = notice.text});
    for (UINT id = FIRST_LINK_ITEM; const CNoticeStack::Link& link : notice.links) {
        popup->AddItem({.rect = nextRow(Measure::row), .caption = link.caption, .kind = Kind::Link, .id = id++});
        popup->SetShowDelay(0);
    }
    popup->SetPopupSize({WIDTH, top + edge});
    return popup;
}

}  // namespace

const MessageMap CNoticeStack::s_messages{&CWnd::s_messages,
                                          {{XTPWM_POPUPCONTROL_NOTIFY, &CNoticeStack::OnPopupNotify}}};

void CNoticeStack::Show(const Notice& notice)
{
    if (notice.subject != 0)
        CloseThoseAbout(notice.subject);
    if (m_shown.size() >= MAX_SHOWN)
        m_shown.erase(m_shown.begin());
    m_shown.push_back({MakePopup(notice), notice});
    ShowPopupInCorner(*m_shown.back().popup, this);
}

void CNoticeStack::CloseThoseAbout(int subject)
{
    std::erase_if(m_shown, [&](const Shown& shown) { return shown.notice.subject == subject; });
}

// All is done later: the popup that tells us is still at work.
void CNoticeStack::OnPopupNotify(WPARAM code, LPARAM subject)
{
    if (code == XTP_PCN_ITEMCLICK) {
        const auto* item = reinterpret_cast<const CXTPPopupItem*>(subject);
        for (const Shown& shown : m_shown) {
            if (shown.popup.get() == item->popup && item->id >= FIRST_LINK_ITEM)
                PostCall(m_hWnd, shown.notice.links.at(item->id - FIRST_LINK_ITEM).follow);
        }
        item->popup->Hide();
        return;
    }
    PostCall(m_hWnd, [this] {
        std::erase_if(m_shown, [](const Shown& shown) { return shown.popup->GetPopupState() == xtpPopupStateClosed; });
    });
}
