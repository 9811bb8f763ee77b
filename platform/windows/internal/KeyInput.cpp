#include "platform/core/Encoding.h"
#include "platform/core/ScopeExit.h"
#include "platform/windows/Composition.h"
#include "platform/windows/MessageLoop.h"
#include "platform/windows/PressedKey.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/internal/Focus.h"
#include "platform/windows/internal/Input.h"
#include "platform/windows/internal/Loop.h"
#include "platform/windows/internal/MessageQueue.h"
#include "platform/windows/internal/Placement.h"

#include <QGuiApplication>
#include <QInputMethod>
#include <bitset>

namespace {

std::bitset<256> s_keysDown;
const KeyInput* s_pressed = nullptr;  // the key that is being handled
CString s_composition;
CompositionMarks s_marks;
Clock::time_point s_forOtherAt;  // when the user last pressed or typed for a window that was not the active one
// The latest text of the input method. Some input methods send it once more when the focus changes.
CString s_finished;
// The window that got s_finished from the input method: the same text there is a new one, chosen again by the user.
// Null: FinishComposition took the text, and the input method may still send it, in any window.
HWND s_finishedIn;

// The window that gets the keys. A disabled text field takes no text, but the keys of its dialog still work there. No
// window gets keys while a minimised question waits for an answer: the user can't see the question.
HWND KeyTarget()
{
    const NodePtr node = FocusNode() ? FocusNode() : ActiveNode();
    if (!node || !node->Root().TakesInput() || node->Root().HasStyle(WS_MINIMIZE))
        return nullptr;
    return node->TakesInput() || (node->Send(WM_GETDLGCODE) & DLGC_HASSETSEL) ? node->hwnd : nullptr;
}

// True when the user can't have meant a key for `topLevel`. A window that has come up by itself gets no key until he
// has had time to read it and has stopped typing for the window before. A question gets no key just after a press on a
// window that waits for it. By returning DLGC_WANTALLKEYS a window gets a key in any case.
bool IsForOther(WindowNode& topLevel, UINT key)
{
    if ((!HasJustComeUnasked(topLevel) && s_forOtherAt <= CSeenPicture::GetAimTime())
        || (topLevel.Send(WM_GETDLGCODE, key) & DLGC_WANTALLKEYS))
        return false;
    s_forOtherAt = CSeenPicture::GetPressTime();
    return true;
}

// Queues all characters of a text together, so that the handler of the first can take the rest with PeekMessage.
void PostCharacters(HWND target, UINT message, cstr text, LPARAM flags)
{
    for (const char32_t character : ToUtf32(text))
        CMessageQueue::Get().PostTyped({target, message, character, flags, GetCursorPos()});
}

// Stores the unfinished text of the input method, and tells the window that gets the keys. The first character is
// handled like a key before that: a window that takes no text may hand the focus to a field.
void SetComposition(cstr text, const CompositionMarks& marks)
{
    if (MSG start{KeyTarget(), WM_IME_STARTCOMPOSITION}; start.hwnd && s_composition.empty() && !text.empty())
        PreTranslate(start);
    const CompositionMarks oldMarks = std::exchange(s_marks, marks);
    const CString old = std::exchange(s_composition, text);
    const HWND target = KeyTarget();
    if (old == text && oldMarks == marks)
        return;
    if (old.empty())
        SendMessage(target, WM_IME_STARTCOMPOSITION);
    SendMessage(target, WM_IME_COMPOSITION);
    if (text.empty())
        SendMessage(target, WM_IME_ENDCOMPOSITION);
}

}  // namespace

void DeliverKey(const KeyInput& input)
{
    NoteModifiers(input.modifiers);
    if (input.isDown && input.modifiers.win)  // keys with Win belong to the desktop, even if it passes them on
        return;
    NoteKey(input.key, input.isDown);
    const ScopedValue pressed(s_pressed, &input);
    const HWND target = KeyTarget();
    if (!target)
        return input.isDown && !input.isRepeat && !input.text.empty() ? ShowQuestion() : void();
    CSeenPicture::s_hitCameAt = {};
    if (const NodePtr field = WindowNode::Find(target); input.isDown && IsForOther(field->Root(), input.key)) {
        const bool isTyped = !input.isRepeat && !input.text.empty() && (field->Send(WM_GETDLGCODE) & DLGC_HASSETSEL);
        if (isTyped && field->wnd && s_tellOfMissedPress)
            s_tellOfMissedPress(*field->wnd);  // otherwise the user would believe that his text is there
        return;
    }

    const bool withAlt = IsKeyDown(VK_MENU) && !IsKeyDown(VK_CONTROL);
    if (input.isDown && withAlt && input.key != VK_MENU)
        FinishComposition();  // otherwise a command key would act on a field that lacks its last word
    const bool isSystemKey = withAlt || input.key == VK_MENU || input.key == VK_F10;
    const UINT down = isSystemKey ? WM_SYSKEYDOWN : WM_KEYDOWN;
    const UINT up = isSystemKey ? WM_SYSKEYUP : WM_KEYUP;
    const LPARAM flags = MAKELPARAM(1, (withAlt ? KF_ALTDOWN : 0) | (input.isRepeat ? KF_REPEAT : 0));
    MSG message{target, input.isDown ? down : up, input.key, flags, GetCursorPos()};
    if (input.key != 0 && PreTranslate(message))
        return;
    if (input.isDown)
        PostCharacters(message.hwnd, isSystemKey ? WM_SYSCHAR : WM_CHAR, input.text, flags);
    if (input.key != 0)
        SendMessage(message.hwnd, message.message, message.wParam, message.lParam);
}

void DeliverComposition(cstr committed, cstr unfinished, const std::optional<CompositionMarks>& marks)
{
    const bool isAgain = committed == s_finished && KeyTarget() != s_finishedIn;
    const bool isOfOneKey = committed.GetLength() == 1 && committed[0] >= ' ';
    if (isOfOneKey && !isAgain && unfinished.empty() && s_composition.empty()) {
        // Some input methods commit a character that they leave as it is, such as the blank of the space bar. Without
        // the key a button would not be pressed.
        const Modifiers held{IsKeyDown(VK_SHIFT), IsKeyDown(VK_CONTROL), IsKeyDown(VK_MENU)};
        for (const bool isDown : {true, false})
            DeliverKey({KeyOfCharacter(committed[0]), isDown, held, committed});
        return;
    }
    if (!unfinished.empty())
        s_finished.clear();
    else if (!committed.empty() && committed == s_composition)
        s_finished = committed, s_finishedIn = KeyTarget();
    SetComposition(unfinished, marks.value_or(CompositionMarks{unfinished.GetLength()}));
    if (const HWND target = KeyTarget(); target && !isAgain)
        PostCharacters(target, WM_CHAR, committed, MAKELPARAM(1, 0));
}

void FinishComposition()
{
    const NodePtr field = FocusNode();  // null if a question has opened meanwhile and disabled the field
    const CString text = s_composition;
    if (text.empty() || !field)
        return;
    s_finished = text;
    s_finishedIn = nullptr;
    QGuiApplication::inputMethod()->reset();
    // Some input methods have only dropped the last syllable now, and would go on with the others in the next field.
    QGuiApplication::inputMethod()->reset();
    SetComposition({}, {});
    for (const char32_t character : ToUtf32(text))
        field->Send(WM_CHAR, character, MAKELPARAM(1, 0));
}

void NoteTarget(Target pressed)
{
    s_forOtherAt = pressed == Target::Waiting ? Clock::now() : Clock::time_point();
}

void ForgetKeys()
{
    s_keysDown.reset();
}

void NoteModifiers(const Modifiers& modifiers)
{
    NoteKey(VK_SHIFT, modifiers.shift);
    NoteKey(VK_CONTROL, modifiers.control);
    NoteKey(VK_MENU, modifiers.alt);
}

void NoteKey(UINT key, bool isDown)
{
    if (key < s_keysDown.size())
        s_keysDown[key] = isDown;
}

bool IsKeyDown(UINT key)
{
    return key < s_keysDown.size() && s_keysDown[key];
}

short GetKeyState(UINT key)
{
    return IsKeyDown(key) ? std::numeric_limits<short>::min() : 0;
}

char GetTypedCharacter()
{
    const bool isAscii = s_pressed && s_pressed->text.GetLength() == 1 && s_pressed->text[0] >= ' ';
    return isAscii ? s_pressed->text[0] : '\0';
}

UINT GetKeypadDigit()
{
    return s_pressed ? s_pressed->digit : 0;
}

CString GetCompositionText()
{
    return s_composition;
}

CompositionMarks GetCompositionMarks()
{
    return s_marks;
}

UINT KeyOfCharacter(char character)
{
    static constexpr std::pair<std::string_view, UINT> signs[] = {
        {" ", VK_SPACE},      {";:", VK_OEM_1},      {"=+", VK_OEM_PLUS}, {",<", VK_OEM_COMMA},
        {"-_", VK_OEM_MINUS}, {".>", VK_OEM_PERIOD}, {"/?", VK_OEM_2},    {"`~", VK_OEM_3},
        {"[{", VK_OEM_4},     {"\\|", VK_OEM_5},     {"]}", VK_OEM_6},    {"'\"", VK_OEM_7},
    };
    constexpr std::string_view aboveDigits = ")!@#$%^&*(";
    if (character >= 'a' && character <= 'z')
        return character - 'a' + 'A';
    if ((character >= 'A' && character <= 'Z') || (character >= '0' && character <= '9'))
        return character;
    if (const std::size_t digit = aboveDigits.find(character); digit != aboveDigits.npos)
        return '0' + static_cast<UINT>(digit);
    for (const auto& [characters, key] : signs)
        if (characters.find(character) != characters.npos)
            return key;
    return 0;
}
