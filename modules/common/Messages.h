// Shows messages and questions to the user. Styles and results are those of a message box: MB_YESNO, IDYES ...
#pragma once

#include "platform/core/Result.h"
#include "platform/dialogs/MessageBox.h"
#include "platform/resources/Resources.h"

// Shows the text with the given style, under the program's title.
int velShowMessageStr(CWnd* owner, cstr text, UINT style);

// Shows the string `textId` with `args` in its placeholders. Placeholders inside `args` stay as they are.
template <class... Args>
int velShowMessage(CWnd* owner, UINT textId, UINT style, const Args&... args)
{
    return velShowMessageStr(owner, Format(LoadString(textId), args...), style);
}

// Shows the text to the user and returns the button that he has chosen. Shows the exclamation mark when `style` names
// no icon.
int ShowMessageBox(CWnd* owner, cstr text, UINT style = MB_OK);
int ShowMessageBoxById(CWnd* owner, UINT textId, UINT style = MB_OK);

// Asks for OK or Cancel. Also false when another settings dialog is open, or when `window` was destroyed meanwhile.
bool Confirm(CWnd& window, UINT questionId, UINT titleId);

// Asks for Yes or No. Enter chooses No.
bool AskUser(CWnd* owner, cstr question);

// The error's text, and its detail below, both in the user's language.
CString ReasonOf(const Error& error);
void ShowError(CWnd* owner, const Error& error);

// IsValidName returns whether a file can have this name. If not, it tells the user.
class CCheckFileName {
public:
    static bool IsValidName(CWnd* owner, cstr name);
};
