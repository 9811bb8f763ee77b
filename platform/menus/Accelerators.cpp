#include "platform/menus/Accelerators.h"

#include "platform/windows/PressedKey.h"
#include "platform/windows/Wnd.h"

namespace {

// True for keys that type or edit, when the focus is in a text field, which needs them itself.
bool IsTakenByField(const MSG& message)
{
    const UINT key = static_cast<UINT>(message.wParam);
    constexpr std::string_view withControl = "ACVXYZ";
    // The keypad's 0 is VK_INSERT while NumLock is off. The user types a number then, and wants no command.
    const bool isCommand =
        key == VK_ESCAPE || (key == VK_INSERT && !GetKeypadDigit()) || (key >= VK_F1 && key <= VK_F12);
    const bool edits =
        IsKeyDown(VK_CONTROL) ? withControl.find(static_cast<char>(key)) != withControl.npos : !isCommand;
    return edits && !IsKeyDown(VK_MENU) && (SendMessage(message.hwnd, WM_GETDLGCODE) & DLGC_HASSETSEL);
}

}  // namespace

BOOL CAcceleratorTable::Load(UINT resourceId)
{
    const auto keys = LoadAcceleratorTemplate(resourceId);
    m_keys = keys.value_or(std::vector<AcceleratorTemplate>{});
    return keys.has_value();
}

BOOL CAcceleratorTable::Translate(CWnd& target, const MSG& message) const
{
    if (message.message != WM_KEYDOWN && message.message != WM_SYSKEYDOWN)
        return FALSE;
    const auto key = std::ranges::find_if(m_keys, [&](const AcceleratorTemplate& entry) {
        return entry.key == message.wParam && entry.control == IsKeyDown(VK_CONTROL)
               && entry.shift == IsKeyDown(VK_SHIFT) && entry.alt == IsKeyDown(VK_MENU);
    });
    if (key == m_keys.end() || IsTakenByField(message))
        return FALSE;
    CCmdUI state(key->command);
    state.DoUpdate(&target, FALSE);
    if (state.IsEnabled())
        target.SendMessage(WM_COMMAND, key->command);
    return TRUE;
}
