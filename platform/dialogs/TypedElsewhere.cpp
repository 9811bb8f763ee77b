#include "platform/dialogs/TypedElsewhere.h"

#include "platform/controls/Button.h"
#include "platform/menus/Menu.h"
#include "platform/windows/Keys.h"

using namespace std::chrono_literals;

bool CTypedElsewhere::Takes(WPARAM key)
{
    constexpr auto timeToLookUp = 2s;
    if (key == VK_ESCAPE)
        return false;
    const auto pressed = CSeenPicture::GetPressTime();
    const bool isText = IsText(key), isTypedElsewhere = isText || pressed - timeToLookUp < m_typedAt;
    m_keysBehindText = isText ? 0 : m_keysBehindText + 1;
    if (isTypedElsewhere && m_keysBehindText <= 2)
        m_typedAt = pressed;
    return isTypedElsewhere;
}

// Of a symbol, a price or a quantity; with Alt, a side. The letters of its buttons are answers.
bool CTypedElsewhere::IsText(WPARAM key) const
{
    const auto isOfOwner = [owner = m_question.GetParent()](WPARAM which) {
        return owner && (owner->SendMessage(WM_GETDLGCODE, which) & DLGC_WANTALLKEYS);
    };
    if (isOfOwner(key) && !isOfOwner(0))  // another question wants them all, to judge by itself
        return true;
    const bool isText = (key >= '0' && key <= 'Z') || (key >= VK_NUMPAD0 && key <= VK_DIVIDE)
                        || (key >= VK_OEM_1 && key <= VK_OEM_7) || key == VK_BACK;
    return isText && !IsKeyDown(VK_CONTROL) && std::ranges::none_of(m_question.GetChildren(), [&](HWND child) {
               const auto* button = dynamic_cast<CButton*>(CWnd::FromHandle(child));
               return button && AccessKeyOf(button->GetWindowText()) == static_cast<int>(key);
           });
}
