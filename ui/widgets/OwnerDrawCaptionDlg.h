#pragma once

#include "platform/dialogs/XTResizeDialog.h"

// A dialog that draws its own title bar, so that this can contain more than the title, such as a pin.
class COwnerDrawCaptionDlg : public CXTResizeDialog {
public:
    using CXTResizeDialog::CXTResizeDialog;

    void SetPinned(bool pinned);  // shows whether the window is pinned; the first call adds the pin to the title bar
    bool IsPinned() const { return m_pinned.value_or(false); }

    // In window coordinates, not client coordinates.
    CRect GetCaptionRect() const;
    CRect GetPinRect() const;  // empty if there is no pin

protected:
    virtual void DrawTitleBarDetail(CDC& dc);  // called after the title was drawn; the base draws the pin
    virtual void OnPinClicked() { SetPinned(!IsPinned()); }

    BOOL PreCreateWindow(CREATESTRUCT& cs) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnNcPaint();
    void OnNcLButtonDown(UINT hitTest, CPoint screen);

private:
    std::optional<bool> m_pinned;
};
