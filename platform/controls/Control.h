#pragma once

#include "platform/controls/ControlLook.h"
#include "platform/windows/Wnd.h"

// CControl: base of all controls. They paint themselves whole, know when the pointer is over them, and repaint when
// text, font, focus or enabling change. Their behaviour lies in their handlers: a derived class calls those of its base
// class, not Default().
class CControl : public CWnd {
public:
    using CWnd::Create;
    BOOL Create(DWORD style, const CRect& rect, CWnd* parent, UINT id);

    // Sets the icon of a label or button, by its number in the resource module. SubclassWindow keeps the icon.
    void SetIconId(UINT id);
    UINT GetIconId() const { return static_cast<UINT>(GetUserData()); }

    // Called for an owner-drawn control when its parent has not drawn the item.
    virtual void DrawItem(DRAWITEMSTRUCT*) {}
    virtual void MeasureItem(MEASUREITEMSTRUCT*) {}

protected:
    virtual void Paint(CDC& dc) = 0;

    bool HasStyle(DWORD bits) const { return (GetStyle() & bits) != 0; }
    bool IsHot() const { return m_hot; }
    ControlState GetControlState() const;
    // FillGround fills the client area with the background colour, and sets the text colour. The parent may choose both
    // when it gets WM_CTLCOLOR; `kind` is a CTLCOLOR_ value.
    void FillGround(CDC& dc, UINT kind);
    // Makes the record that describes an owner-drawn item. `type` is an ODT_ value.
    DRAWITEMSTRUCT DescribeItem(CDC& dc, UINT type, const CRect& rect) const;
    void AskOwnerToDraw(DRAWITEMSTRUCT item) const;
    int AskOwnerForHeight(UINT type, int usualHeight) const;
    // Tell and Notify report an event to the owner. False: its handler has destroyed this window.
    bool Tell(int event) const;
    bool Notify(int code, NMHDR* record = nullptr) const;
    // Reports an event to the owner. True when its handler refuses by a non-zero result, or destroys the window.
    bool IsRefused(int code, NMHDR* record) const;

    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
    COLORREF GetBorderColor() const override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnPaint();
    BOOL OnEraseBkgnd(CDC*) { return TRUE; }

private:
    void SetHot(bool hot);

    bool m_hot = false;
};
