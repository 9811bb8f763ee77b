// Everything that a test of windows needs. No screen is used.
//
//     CTestWindow host({400, 300});
//     CMyWnd window;
//     window.Create(nullptr, "", WS_CHILD | WS_VISIBLE, host.GetClientRect(), &host, 1);
//     Click(window, {10, 10});
//     CHECK(ShowsText(window, "2330"));
#pragma once

#include "platform/drawing/Bitmap.h"
#include "platform/drawing/PaintedText.h"
#include "platform/testing/UserInput.h"
#include "platform/windows/MessageLoop.h"

// A shown, active top-level window to put others into. It records the WM_COMMAND and WM_NOTIFY messages that it gets.
class CTestWindow : public CWnd {
public:
    struct Notice {
        UINT id;
        int code;
        bool operator==(const Notice&) const = default;
    };

    explicit CTestWindow(CSize size = {800, 600});

    std::vector<Notice> m_commands;       // the WM_COMMAND messages that the window got
    std::vector<Notice> m_notifications;  // the WM_NOTIFY messages that the window got

protected:
    BOOL PreCreateWindow(CREATESTRUCT& cs) override;
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
};

// Runs the message loop until the condition holds. The time limit is generous: it only keeps a broken test from
// hanging.
[[nodiscard]] bool PumpUntil(const std::function<bool()>& condition);

// Call WhenModal before opening a dialog or a menu. `act` runs inside the message loop of that dialog or menu, and gets
// the topmost window that is no notice. `act` must end the loop, and may call WhenModal again for a further one.
void WhenModal(std::function<void(CWnd& topmost)> act);
CWnd* TopmostShownWindow();

// The texts that a window and its children show now, in its client coordinates, top to bottom and left to right.
std::vector<PaintedText> GetPaintedTexts(CWnd& window);
std::optional<PaintedText> FindPaintedText(CWnd& window, cstr text);
bool ShowsText(CWnd& window, cstr part);  // true if one of the shown texts contains `part`
bool ClickText(CWnd& window, cstr text);  // clicks on a shown text; false: the window does not show it

COLORREF GetShownColor(CWnd& window, CPoint clientPoint);
bool LookAlike(const CBitmap& one, const CBitmap& other);  // true when all pixels are equal

// Saves NAME.png into the folder named by $PELM_PICTURES; does nothing when that is not set.
void KeepPicture(CWnd& window, cstr name);
