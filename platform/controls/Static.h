#pragma once

#include "platform/controls/Control.h"

// Kinds of labels: each label has exactly one of these styles.
constexpr DWORD SS_LEFT = 0, SS_CENTER = 1, SS_RIGHT = 2, SS_ICON = 3, SS_GROUPBOX = 7, SS_LEFTNOWORDWRAP = 0xC;
constexpr DWORD SS_OWNERDRAW = 0xD, SS_BITMAP = 0xE, SS_ETCHEDHORZ = 0x10, SS_ETCHEDVERT = 0x11, SS_LINK = 0x13,
                SS_TYPEMASK = 0x1F;
// Further styles of labels, which can be combined. SS_CENTERIMAGE makes a text one line in the middle of the height.
constexpr DWORD SS_NOPREFIX = 0x80, SS_NOTIFY = 0x100, SS_CENTERIMAGE = 0x200, SS_ENDELLIPSIS = 0x4000;

constexpr int STN_CLICKED = 0, STN_DBLCLK = 1;

// A label, link, picture, divider or group box. The mouse passes through it unless it has SS_NOTIFY.
class CStatic : public CControl {
public:
    using CControl::Create;
    BOOL Create(cstr text, DWORD style, const CRect& rect, CWnd* parent, UINT id = 0xFFFF);

    void SetBitmap(const CBitmap& picture);  // shows a picture, made smaller if the control is too small for it
    const CBitmap& GetBitmap() const { return m_picture; }
    void SetTextColor(COLORREF color);  // CLR_DEFAULT: the theme's colour

protected:
    void Paint(CDC& dc) override;
    BOOL PreCreateWindow(CREATESTRUCT& cs) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    UINT OnGetDlgCode() { return DLGC_STATIC; }
    LRESULT OnNcHitTest(CPoint screen);
    void OnLButtonDown(UINT, CPoint) { Tell(STN_CLICKED); }
    void OnLButtonDblClk(UINT, CPoint) { Tell(STN_DBLCLK); }

private:
    DWORD GetKind() const { return GetStyle() & SS_TYPEMASK; }
    void DrawLabel(CDC& dc);
    void DrawPicture(CDC& dc);

    CBitmap m_picture;
    COLORREF m_textColor = CLR_DEFAULT;
};
