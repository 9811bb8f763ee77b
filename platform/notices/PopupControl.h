#pragma once

#include "platform/windows/Wnd.h"

#include <optional>

class CXTPPopupControl;

// XTPWM_POPUPCONTROL_NOTIFY: sent to the window given to Show; wParam is one of the XTP_PCN codes.
constexpr UINT XTPWM_POPUPCONTROL_NOTIFY = WM_USER + 9037;
constexpr WPARAM XTP_PCN_ITEMCLICK = 1;  // the user has clicked a part of the popup; lParam: its CXTPPopupItem
// the popup's XTPPopupState has changed; lParam: the CXTPPopupControl, which may be deleted once it is closed
constexpr WPARAM XTP_PCN_STATECHANGED = 2;

enum XTPPopupState { xtpPopupStateClosed, xtpPopupStateExpanding, xtpPopupStateShow, xtpPopupStateCollapsing };

// A rectangle of a notice with a background, text or icon. One with an id can be clicked.
struct CXTPPopupItem {
    enum class Kind { Text, Link, Button, CloseButton };

    CRect rect{};
    CString caption{};
    Kind kind = Kind::Text;
    UINT id = 0;
    UINT iconId = 0;  // icon in place of the caption, as large as the rectangle allows
    bool bold = false;
    int fontPixels = 0;  // 0: the dialog font
    UINT textFormat = DT_WORDBREAK;
    std::optional<COLORREF> textColor{}, backgroundColor{}, borderColor{};
    CXTPPopupControl* popup = nullptr;  // set when the item is added to a popup
};

// A notice that fades in over a corner of the desktop without taking the focus, and fades out after a while, though not
// under the mouse. It is a pale slip with dark text in every style. The user may drag it.
class CXTPPopupControl : public CWnd {
public:
    CXTPPopupControl();

    CXTPPopupItem* AddItem(CXTPPopupItem item);
    CXTPPopupItem* GetItem(int index) const;
    int GetItemCount() const { return static_cast<int>(m_items.size()); }
    void RedrawControl() { Invalidate(FALSE); }

    CSize GetPopupSize() const { return m_size; }
    // Places the popup's bottom right corner. At first the popup lies at the bottom right of the primary screen.
    void SetPopupPos(CPoint corner);
    void SetPopupSize(CSize size);
    void SetTransparency(int alpha) { m_alpha = alpha; }
    void SetShowDelay(UINT stayMs);  // 0: the popup stays until it is closed
    void LimitShowDelay(UINT mostMs);
    void SetAnimateDelay(UINT fadeMs) { m_fadeMs = fadeMs; }

    BOOL Show(CWnd* notifyWindow);
    void Hide();   // fades out, then closes
    void Close();  // closes at once, without fading
    XTPPopupState GetPopupState() const { return m_state; }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();
    void OnTimer(UINT_PTR id);
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave();
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);

    void Enter(XTPPopupState state);
    void Fade();
    void Place();
    CXTPPopupItem* HitTest(CPoint point) const;
    void SetHot(const CXTPPopupItem* item);
    void DrawItem(CDC& dc, const CXTPPopupItem& item) const;

    // the texts, icons and areas of the popup; later ones are drawn over earlier ones
    std::vector<std::unique_ptr<CXTPPopupItem>> m_items;
    const CXTPPopupItem* m_hot = nullptr;
    const CXTPPopupItem* m_pressed = nullptr;
    HWND m_notifyWindow;
    XTPPopupState m_state = xtpPopupStateClosed;
    DWORD m_stateSince = 0;  // tick count at the last change of m_state
    CPoint m_corner;
    CSize m_size{320, 160};
    int m_alpha = 255;
    UINT m_stayMs = 15000;
    UINT m_fadeMs = 256;
    CPoint m_grip;  // the point of the popup that the user has gripped to drag it
};
