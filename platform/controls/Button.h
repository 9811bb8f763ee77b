#pragma once

#include "platform/controls/Control.h"

// Kinds of buttons: each button has exactly one of these styles.
constexpr DWORD BS_PUSHBUTTON = 0, BS_DEFPUSHBUTTON = 1, BS_CHECKBOX = 2, BS_AUTOCHECKBOX = 3, BS_RADIOBUTTON = 4,
                BS_3STATE = 5;
constexpr DWORD BS_AUTO3STATE = 6, BS_GROUPBOX = 7, BS_AUTORADIOBUTTON = 9, BS_OWNERDRAW = 0xB, BS_TYPEMASK = 0xF;
// Further styles of buttons, which can be combined.
constexpr DWORD BS_LEFT = 0x100, BS_RIGHT = 0x200, BS_CENTER = 0x300, BS_PUSHLIKE = 0x1000, BS_MULTILINE = 0x2000,
                BS_FLAT = 0x8000;

constexpr int BN_CLICKED = 0;

// A push button, check box or radio button. The default push button shows as its window's main button.
// Radio buttons belong together from one sibling with WS_GROUP up to the next.
class CButton : public CControl {
public:
    using CControl::Create;
    BOOL Create(cstr text, DWORD style, const CRect& rect, CWnd* parent, UINT id);

    int GetCheck() const { return m_check; }
    void SetCheck(int check);  // `check` is BST_CHECKED or another BST_ value; a checked push button looks pressed
    BOOL IsPressed() const { return m_pressed; }
    void SetState(BOOL pressed);
    DWORD GetButtonStyle() const { return GetStyle() & BS_TYPEMASK; }
    void SetButtonStyle(DWORD kind);
    bool IsRadioButton() const;

    void SetBitmap(const CBitmap& picture);  // shows a picture in place of the icon
    const CBitmap& GetBitmap() const { return m_picture; }
    // Fills the button with these colours, as for buying and selling. nullopt: the theme's colours.
    void SetColors(std::optional<ButtonColors> colors);
    void SetNoFocus(BOOL noFocus = TRUE) { m_takesFocus = !noFocus; }
    CSize GetIdealSize() const;

    // Does all that a user's click does.
    void Click();

protected:
    // Content: places of picture and text on a push button.
    struct Content {
        CRect picture;
        CRect text;
    };

    virtual bool IsFlat() const { return HasStyle(BS_FLAT); }
    virtual Content PlaceContent(const CRect& face) const;
    ControlState GetButtonState() const;
    DRAWITEMSTRUCT DescribeButton(CDC& dc) const;
    void DrawButton(CDC& dc, const CRect& rect);

    void Paint(CDC& dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    UINT OnGetDlgCode();
    LRESULT OnNcHitTest(CPoint screen);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    void OnKeyUp(UINT key, UINT repeat, UINT flags);
    void OnKillFocus(CWnd*) { SetHeld(false); }
    void OnCaptureChanged(CWnd*) { SetHeld(false); }

private:
    bool HasMark() const;
    CSize GetPictureSize() const;
    void SetHeld(bool held);
    void UncheckOthersOfGroup();
    void DrawPushButton(CDC& dc, const CRect& rect);
    void DrawMarkAndText(CDC& dc, const CRect& rect);
    void DrawCaption(CDC& dc, CRect rect, UINT alignment);

    int m_check = BST_UNCHECKED;
    bool m_pressed = false;  // true: the program has pressed the button by SetState
    bool m_held = false;     // the user holds the button by mouse or space bar
    bool m_takesFocus = true;
    CBitmap m_picture;
    std::optional<ButtonColors> m_colors;
};

// The group of controls that `control` belongs to: it begins at a sibling with WS_GROUP and ends before the next one.
std::vector<CWnd*> GetControlGroup(const CWnd& control);
