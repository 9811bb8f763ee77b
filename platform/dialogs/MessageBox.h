#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"
#include "platform/dialogs/DialogIds.h"

#include <functional>
#include <memory>
#include <optional>

class CDialog;
class CWnd;

constexpr UINT MB_OK = 0, MB_OKCANCEL = 1, MB_ABORTRETRYIGNORE = 2, MB_YESNOCANCEL = 3, MB_YESNO = 4,
               MB_RETRYCANCEL = 5, MB_TYPEMASK = 0xF;
constexpr UINT MB_ICONHAND = 0x10, MB_ICONQUESTION = 0x20, MB_ICONEXCLAMATION = 0x30, MB_ICONINFORMATION = 0x40,
               MB_ICONMASK = 0xF0;
constexpr UINT MB_ICONERROR = MB_ICONHAND, MB_ICONSTOP = MB_ICONHAND, MB_ICONWARNING = MB_ICONEXCLAMATION;
constexpr UINT MB_DEFBUTTON1 = 0, MB_DEFBUTTON2 = 0x100, MB_DEFBUTTON3 = 0x200, MB_DEFMASK = 0xF00;
constexpr UINT MB_TOPMOST = 0x40000;
constexpr UINT MB_NAMEDANSWERS = 0x1000000;  // only Alt with a button's letter, and Esc, answer the question

// Shows a message and returns the button that was pressed: IDOK, IDYES ... Escape and closing count as the first of
// these buttons that the box has: Cancel, No, Abort, OK. Without an owner the box stands before the active window;
// without a caption it has the program's name.
int MessageBox(CWnd* owner, cstr text, cstr caption = "", UINT type = MB_OK);

// Shows a message inside `parent`, which goes on working. It gets the keys only if `parent` has them. `answered` is
// called with the pressed button, and must not destroy the returned dialog at once. With a `proposal` the message asks
// for a text, in its field IDC_MESSAGE_TEXT.
constexpr UINT IDC_MESSAGE_TEXT = 101;
std::unique_ptr<CDialog> ShowMessageInside(CWnd& parent, cstr text, UINT type, std::function<void(int)> answered,
                                           std::optional<CString> proposal = {});

int AfxMessageBox(cstr text, UINT type = MB_OK | MB_ICONEXCLAMATION);
int AfxMessageBox(UINT textId, UINT type = MB_OK | MB_ICONEXCLAMATION);
