/*
 * Builds a one-line popup of icon, bold text and close button, whose width follows the text. A
 * message window receives its clicks and destroys it through a posted call.
 */
#include "frame/manager/DelayStrip.h"

#include "platform/drawing/Theme.h"

namespace {

constexpr UINT IDI_WARNING = 7050;
constexpr UINT closeItem = 6542;
constexpr int height = 40, edge = 8, fontPixels = 18, alpha = 200;

}  // namespace

const MessageMap CDelayStrip::s_messages{&CWnd::s_messages, {{XTPWM_POPUPCONTROL_NOTIFY, &CDelayStrip::OnPopupNotify}}};

void CDelayStrip::Show(cstr text, const CRect& frameRect)
{
    // Made once and kept for later strips.
    if (!m_hWnd)
        CreateMessageWindow();
    // A text 200 pixels wide ends at 40 + 200 + 8 = 248, and the close button's square makes the
    // strip 288 wide.
    const int textEnd = height + CFont(FACE_INTERFACE, fontPixels).WithWeight(FW_BOLD).GetTextWidth(text) + edge;
    m_popup = std::make_unique<CXTPPopupControl>();
    m_popup->AddItem({.rect = CRect(0, 0, height, height).Deflated(edge, edge), .iconId = IDI_WARNING});
    m_popup->AddItem({.rect = {height, 0, textEnd, height},
                      .caption = text,
                      .bold = true,
                      .fontPixels = fontPixels,
                      .textFormat = DT_SINGLELINE | DT_VCENTER});
    m_popup->AddItem({.rect = CRect(textEnd, 0, textEnd + height, height).Deflated(edge, edge),
                      .kind = CXTPPopupItem::Kind::CloseButton,
                      .id = closeItem});
    m_popup->SetShowDelay(0);
    m_popup->SetTransparency(alpha);
    m_popup->SetPopupSize({textEnd + height, height});
    // The point is the strip's lower right corner, so the strip lies along the frame's top edge.
    m_popup->SetPopupPos({frameRect.right, frameRect.top + height});
    m_popup->Show(this);
}

// Closes the strip after a click on it, but only later: the popup must not be destroyed before this call has ended.
void CDelayStrip::OnPopupNotify(WPARAM code, LPARAM)
{
    if (code == XTP_PCN_ITEMCLICK)
        PostCall(m_hWnd, [this] { Close(); });
}
