/*
 * Gives the buttons of a page their tooltips and maps the two font commands to one handler.
 */
#include "trade/minitrade/MiniTradeBaseWnd.h"

#include "platform/controls/Button.h"
#include "platform/resources/Resources.h"

const MessageMap CMiniTradeBaseWnd::s_messages{
    &CDialog::s_messages, {{Command{ID_FONT_LARGER, ID_FONT_SMALLER}, &CMiniTradeBaseWnd::OnFont}}};

void CMiniTradeBaseWnd::AddTips(std::initializer_list<UINT> buttons)
{
    m_tips.Create(this);
    for (const UINT id : buttons) {
        if (auto* button = GetDlgItemAs<CButton>(id)) {
            button->SetNoFocus();
            SetTip(id, id);
        }
    }
}

void CMiniTradeBaseWnd::SetTip(UINT button, UINT textId)
{
    // Removes the old tip first, so a second call replaces the text.
    m_tips.DelTool(GetDlgItem(button));
    m_tips.AddTool(GetDlgItem(button), LoadString(textId));
}
