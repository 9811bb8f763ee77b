#pragma once

#include "platform/controls/Button.h"

// With BS_XT_PUSH a button has a face at rest; with any other style it is flat until the pointer comes.
constexpr DWORD BS_XT_FLAT = 0x1, BS_XT_SEMIFLAT = 0x2, BS_XT_TWOSTATE = 0x36, BS_XT_PUSH = 0x1000,
                BS_XT_THEMED = 0x1010;

// A button that is drawn through DrawItem, so that derived classes can add to its look.
class CXTButton : public CButton {
public:
    DWORD SetXButtonStyle(DWORD style, BOOL redraw = TRUE);  // answers the old one
    DWORD GetXButtonStyle() const { return m_xStyle; }
    void SetChecked(BOOL checked) { SetCheck(checked ? BST_CHECKED : BST_UNCHECKED); }
    BOOL GetChecked() const { return GetCheck() != BST_UNCHECKED; }

    virtual int GetBorderGap() const { return 4; }
    virtual CString GetButtonText(BOOL withoutMnemonic) const;
    virtual CPoint GetImagePoint() const { return PlaceContent(GetClientRect()).picture.TopLeft(); }
    // The top left corners of both, in place of the middle of the face.
    virtual void SetTextAndImagePos(CPoint image, CPoint text, BOOL redraw = TRUE);

    void DrawItem(DRAWITEMSTRUCT* item) override { DrawButton(*item->pDC, item->rcItem); }

protected:
    bool IsFlat() const override { return (m_xStyle & BS_XT_PUSH) == 0; }
    Content PlaceContent(const CRect& face) const override;
    void Paint(CDC& dc) override;

private:
    struct Places {
        CPoint image;
        CPoint text;
    };

    DWORD m_xStyle = BS_XT_THEMED;
    std::optional<Places> m_places;
};
