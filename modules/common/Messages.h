// Telling and asking the user. Styles and answers are those of the message box: MB_YESNO, IDYES ...
#pragma once

#include "platform/core/Result.h"
#include "platform/dialogs/MessageBox.h"
#include "platform/resources/Resources.h"

// Shows the text with the given style, under the program's title.
int velShowMessageStr(CWnd* owner, cstr text, UINT style);

// The arguments fill the placeholders of the string; they are never read as a pattern.
template <class... Args>
int velShowMessage(CWnd* owner, UINT textId, UINT style, const Args&... args)
{
    return velShowMessageStr(owner, Format(LoadString(textId), args...), style);
}

// Without an icon in the style it shows the exclamation mark.
int ShowMessageBox(CWnd* owner, cstr text, UINT style = MB_OK);
int ShowMessageBoxById(CWnd* owner, UINT textId, UINT style = MB_OK);

// Asks OK or cancel, as the one settings dialog of the moment. Also false when the window did not outlive the question.
bool Confirm(CWnd& window, UINT questionId, UINT titleId);

// Yes or no; Enter answers no.
bool AskUser(CWnd* owner, cstr question);

// The error's text, and its detail below, both in the user's language.
CString ReasonOf(const Error& error);
void ShowError(CWnd* owner, const Error& error);

// Tells the user when the name cannot be that of a file.
class CCheckFileName {
public:
    static bool IsValidName(CWnd* owner, cstr name);
};
