#include "ui/widgets/BalloonEdit.h"

#include "platform/resources/Resources.h"
#include "platform/windows/Keys.h"

namespace {

constexpr UINT IDS_CAPS_LOCK = 38981;     // 大寫鎖定已啟用
constexpr UINT IDS_MAY_BE_WRONG = 38982;  // 可能造成您輸入的密碼不正確

constexpr int WARNING_MS = 10'000;

}  // namespace

const MessageMap CBalloonEdit::s_messages{&CEdit::s_messages,
                                          {
                                              {WM_CHAR, &CBalloonEdit::OnChar},
                                              {WM_KILLFOCUS, &CBalloonEdit::OnKillFocus},
                                          }};

// Warns when Caps Lock is on. Its state can't be read, but it must be on if a letter is upper-case without Shift, or
// lower-case with it.
void CBalloonEdit::OnChar(UINT character, UINT repeat, UINT flags)
{
    CEdit::OnChar(character, repeat, flags);
    const bool isCapital = character >= 'A' && character <= 'Z';
    if (!isCapital && (character < 'a' || character > 'z'))
        return;
    if (isCapital == (GetKeyState(VK_SHIFT) < 0)) {
        HideWarning();
    } else if (!m_warning.GetSafeHwnd()) {
        const CRect field = GetClientRect();
        m_warning.SetTimeout(WARNING_MS);
        m_warning.Create(LoadString(IDS_CAPS_LOCK), LoadString(IDS_MAY_BE_WRONG), {field.CenterPoint().x, field.top},
                         CBalloonHelp::unCLOSE_ON_LBUTTON_DOWN, this);
    }
}

void CBalloonEdit::OnKillFocus(CWnd* next)
{
    HideWarning();
    CEdit::OnKillFocus(next);
}

void CBalloonEdit::HideWarning()
{
    if (m_warning.GetSafeHwnd())
        m_warning.DestroyWindow();
}
