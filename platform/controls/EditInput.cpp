// CEdit: keys, mouse and clipboard.
#include "platform/controls/Edit.h"
#include "platform/core/Encoding.h"
#include "platform/menus/Menu.h"
#include "platform/resources/Resources.h"
#include "platform/system/Clipboard.h"
#include "platform/windows/SeenPicture.h"

namespace {

// Each id serves both as the text to load and as the command the menu returns. The ids must stay
// distinct and non-zero, because 0 means that nothing was chosen.
constexpr UINT IDS_EDIT_UNDO = 20000;        // 復原(&U)
constexpr UINT IDS_EDIT_CUT = 20001;         // 剪下(&T)
constexpr UINT IDS_EDIT_COPY = 20002;        // 複製(&C)
constexpr UINT IDS_EDIT_PASTE = 20003;       // 貼上(&P)
constexpr UINT IDS_EDIT_DELETE = 20004;      // 刪除(&D)
constexpr UINT IDS_EDIT_SELECT_ALL = 20005;  // 全選(&A)
constexpr UINT IDS_EDIT_REDO = 20006;        // 取消復原(&R)

// Ctrl+Backspace also arrives as this character, after OnKeyDown has already erased the word.
constexpr UINT deleteCharacter = 0x7F;
constexpr std::chrono::milliseconds betweenClicks{400};

CSeenPicture::Time GetClickTime()  // returns when the user has clicked; a busy program handles the click later
{
    // The smaller of the two keeps the result from lying after the present moment.
    return std::min(CSeenPicture::GetPressTime(), CSeenPicture::Time::clock::now());
}

}  // namespace

void CEdit::Cut()
{
    // Without this test a password, which cannot be copied, would still be deleted. In a read-only
    // field Copy runs, but Clear changes nothing.
    if (!CanCopy())
        return;
    Copy();
    Clear();
}

void CEdit::Copy()
{
    if (CanCopy())
        SetClipboardText(m_text.Get(m_text.GetSelection()));
}

void CEdit::Paste()
{
    PasteText(GetClipboardText());
}

void CEdit::Clear()
{
    // The empty text passes the digits test in Enter, and without a selection it changes nothing
    // and raises no EN_MAXTEXT.
    Enter("");
}

void CEdit::Undo()
{
    // IsEditable comes first, so that a read-only field does not use up a step of the history.
    if (IsEditable() && m_text.Undo())
        TextChanged();
}

void CEdit::Redo()
{
    if (IsEditable() && m_text.Redo())
        TextChanged();
}

LRESULT CEdit::OnGetDlgCode(WPARAM key, LPARAM)
{
    // Return is claimed only where it can break a line. Otherwise the dialog keeps it for its
    // default button.
    const bool breaksLine =
        HasStyle(ES_MULTILINE) && IsEditable() && (HasStyle(ES_WANTRETURN) || IsKeyDown(VK_CONTROL));
    return DLGC_WANTARROWS | DLGC_WANTCHARS | (HasStyle(ES_MULTILINE) ? 0 : DLGC_HASSETSEL)
           | (key == VK_RETURN && breaksLine ? DLGC_WANTMESSAGE : 0);
}

void CEdit::OnChar(UINT character, UINT, UINT)
{
    // Ctrl+A or Return also send characters below the blank. OnKeyDown has handled those keys, so
    // entering them here would act twice.
    if (character >= ' ' && character != deleteCharacter)
        Enter(ToUtf8(static_cast<char32_t>(character)));
}

void CEdit::OnKeyDown(UINT key, UINT repeat, UINT flags)
{
    // Steps by word would reveal where blanks and marks lie in a hidden password.
    const bool byWord = IsKeyDown(VK_CONTROL) && !HasStyle(ES_PASSWORD);
    const int caret = m_text.GetCaret();
    // Shortcuts go first, since Shift+Delete has to cut and must not reach the plain Delete below.
    if (RunShortcut(key))
        return;
    if (key == VK_BACK)
        Erase(byWord ? m_text.PreviousWord(caret) : m_text.Previous(caret));
    else if (key == VK_DELETE)
        Erase(byWord ? m_text.NextWord(caret) : m_text.Next(caret));
    else if (key == VK_RETURN && HasStyle(ES_MULTILINE))
        Enter("\r\n");
    else if (const auto position = CaretAfterKey(key)) {
        MoveCaret(*position, IsKeyDown(VK_SHIFT));
        OfferSelection();
    } else
        CRowView::OnKeyDown(key, repeat, flags);
}

// The exchange clears the time of the double click even when it is too old, so a fourth click is
// an ordinary one again. After a double click at 1000 ms, a press at 1300 ms selects all, but one
// at 1450 ms just places the caret.
void CEdit::OnLButtonDown(UINT flags, CPoint point)
{
    if (!TakeFocus())
        return;
    // The third click of a series selects all.
    if (GetClickTime() < std::exchange(m_doubleClickedAt, {}) + betweenClicks)
        return SelectAll();
    // The capture marks a drag in progress: OnMouseMove and OnLButtonUp do nothing without it.
    SetCapture();
    MoveCaret(CharFromPos(point), flags & MK_SHIFT);
}

// No capture is set here, so moving the mouse afterwards does not change the chosen word.
void CEdit::OnLButtonDblClk(UINT, CPoint point)
{
    m_doubleClickedAt = GetClickTime();
    const TextRange word = m_text.WordAt(CharFromPos(point));
    HasStyle(ES_PASSWORD) ? SelectAll() : SetSel(word.begin, word.end);
    OfferSelection();
}

void CEdit::OnMouseMove(UINT, CPoint point)
{
    if (HasCapture())
        MoveCaret(CharFromPos(point), true);
}

void CEdit::OnLButtonUp(UINT, CPoint)
{
    if (!HasCapture())
        return;
    ReleaseCapture();
    OfferSelection();
}

// Pastes what the user has marked last, in this or another program. It replaces the selection that is pressed.
void CEdit::OnMButtonDown(UINT, CPoint point)
{
    if (!TakeFocus() || !IsEditable())
        return;
    // Both ends count as inside. With bytes 2 to 5 selected, a press at 5 replaces the selection,
    // while one at 6 first moves the caret there.
    const TextRange selection = m_text.GetSelection();
    if (const int position = CharFromPos(point); position < selection.begin || position > selection.end)
        MoveCaret(position, false);
    PasteText(GetMarkedText());
}

void CEdit::OnContextMenu(CWnd*, CPoint screen)
{
    if (!TakeFocus())
        return;
    // What is enabled is settled before the menu opens. Delete asks for a selection and not for
    // CanCopy, so it also works in a password.
    const struct {
        UINT textId;
        bool enabled;
        void (CEdit::*run)();
    } choices[] = {
        {IDS_EDIT_UNDO, CanUndo() != FALSE, &CEdit::Undo},
        {IDS_EDIT_REDO, IsEditable() && m_text.CanRedo(), &CEdit::Redo},
        {IDS_EDIT_CUT, CanCopy() && IsEditable(), &CEdit::Cut},
        {IDS_EDIT_COPY, CanCopy(), &CEdit::Copy},
        {IDS_EDIT_PASTE, IsEditable() && HasClipboardText(), &CEdit::Paste},
        {IDS_EDIT_DELETE, IsEditable() && m_text.GetSelection().GetLength() > 0, &CEdit::Clear},
        {IDS_EDIT_SELECT_ALL, GetWindowTextLength() > 0, &CEdit::SelectAll},
    };
    CMenu menu;
    for (const auto& choice : choices)
        menu.AppendMenu(choice.enabled ? MF_STRING : MF_GRAYED, choice.textId, LoadString(choice.textId));
    // This position means that the menu was called by key, so it opens at the caret.
    if (screen == CPoint(-1, -1)) {
        screen = GetCaretRect().BottomRight();
        ClientToScreen(&screen);
    }

    // The window may be destroyed while the menu is open. The handle is kept in a local so that it
    // can be tested before any member is touched.
    const HWND self = m_hWnd;
    const UINT chosen = menu.TrackPopupMenu(TPM_RETURNCMD | TPM_NONOTIFY, screen.x, screen.y, this);
    for (const auto& choice : choices) {
        if (choice.textId == chosen && IsWindow(self))
            (this->*choice.run)();
    }
}

void CEdit::SelectAll()
{
    SetSel(0, -1);
    OfferSelection();
}

// OfferSelection lets the middle mouse button paste what the user has marked.
void CEdit::OfferSelection() const
{
    // An empty selection leaves the text that was marked earlier in place.
    if (CanCopy())
        SetMarkedText(m_text.Get(m_text.GetSelection()));
}

void CEdit::PasteText(CString text)
{
    // A single line takes the first line that is not empty: leading line ends go first, then
    // everything from the next one on.
    if (!HasStyle(ES_MULTILINE)) {
        text.TrimLeft("\r\n");
        text = text.substr(0, text.find_first_of("\r\n"));
    }
    // Entering an empty text would delete the selection, so a clipboard without text must stop
    // here.
    if (!text.IsEmpty())
        Enter(text);
}

void CEdit::Enter(CString text)
{
    // One wrong character refuses the whole text. Typing "1a2" comes in three calls and leaves
    // "12", but pasting it enters nothing.
    if (!IsEditable() || (HasStyle(ES_NUMBER) && text.find_first_not_of("0123456789") != text.npos))
        return;
    if (HasStyle(ES_UPPERCASE | ES_LOWERCASE))
        HasStyle(ES_UPPERCASE) ? text.MakeUpper() : text.MakeLower();
    // A text that is cut to the limit still counts as a change. EN_MAXTEXT is sent only if none of
    // it fits.
    if (m_text.ReplaceSelection(text, m_limit))
        TextChanged();
    else if (!text.IsEmpty())
        Tell(EN_MAXTEXT);
}

// Selects from `towards` to the caret, unless something is selected already, and deletes that. At
// the start of the text both positions are 0, so Backspace does nothing.
void CEdit::Erase(int towards)
{
    if (IsEditable() && m_text.GetSelection().GetLength() == 0)
        m_text.Select(towards, m_text.GetCaret());
    Clear();
}

std::optional<int> CEdit::CaretAfterKey(UINT key) const
{
    const bool control = IsKeyDown(VK_CONTROL);
    const bool byWord = control && !HasStyle(ES_PASSWORD);
    const int caret = m_text.GetCaret();
    const TextRange selection = m_text.GetSelection();
    // Without Shift, an arrow key first drops the selection: with bytes 2 to 5 selected, Left goes
    // to 2 and Right to 5, even with Ctrl held.
    const bool collapses = selection.GetLength() > 0 && !IsKeyDown(VK_SHIFT);
    const CPoint at = PosFromChar(caret);
    switch (key) {
    case VK_LEFT: return collapses ? selection.begin : byWord ? m_text.PreviousWord(caret) : m_text.Previous(caret);
    case VK_RIGHT: return collapses ? selection.end : byWord ? m_text.NextWord(caret) : m_text.Next(caret);
    case VK_HOME: return control ? 0 : m_lines[LineFromChar()].begin;
    // The largest possible x at the caret's height finds the end of the line as it is shown, which
    // may be a broken one.
    case VK_END: return control ? GetWindowTextLength() : CharFromPos({std::numeric_limits<int>::max(), at.y});
    default: break;
    }
    const auto line = HasStyle(ES_MULTILINE) ? RowAfterKey(key, LineFromChar()) : std::nullopt;
    if (!line)
        return std::nullopt;
    // Keeps x and moves y by whole rows, which takes the rows between to be equally high.
    return CharFromPos({at.x, at.y + (*line - LineFromChar()) * MeasureRow(*line)});
}

bool CEdit::RunShortcut(UINT key)
{
    // The first match wins, and Shift decides between Undo and Redo while the table is built. A
    // match counts as handled even if the command then does nothing, as with Ctrl+V in a read-only
    // field.
    const struct {
        UINT held;
        UINT key;
        void (CEdit::*run)();
    } shortcuts[] = {
        {VK_CONTROL, 'A', &CEdit::SelectAll},  {VK_CONTROL, 'Z', IsKeyDown(VK_SHIFT) ? &CEdit::Redo : &CEdit::Undo},
        {VK_CONTROL, 'Y', &CEdit::Redo},       {VK_CONTROL, 'X', &CEdit::Cut},
        {VK_SHIFT, VK_DELETE, &CEdit::Cut},    {VK_CONTROL, 'C', &CEdit::Copy},
        {VK_CONTROL, VK_INSERT, &CEdit::Copy}, {VK_CONTROL, 'V', &CEdit::Paste},
        {VK_SHIFT, VK_INSERT, &CEdit::Paste},
    };
    for (const auto& shortcut : shortcuts) {
        if (shortcut.key == key && IsKeyDown(shortcut.held)) {
            (this->*shortcut.run)();
            return true;
        }
    }
    return false;
}

void CEdit::MoveCaret(int position, bool extend)
{
    // The second argument is the end that moves, so a selection may run backwards from its anchor.
    SetSel(extend ? m_text.GetAnchor() : position, position);
}
