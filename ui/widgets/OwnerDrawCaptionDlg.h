#pragma once

#include "platform/dialogs/XTResizeDialog.h"

// A dialog whose caption is ours and not the desktop's, so that it can carry more than the title: a pin, for one.
class COwnerDrawCaptionDlg : public CXTResizeDialog {
public:
    using CXTResizeDialog::CXTResizeDialog;

    void SetPinned(bool pinned);  // the first call adds the pin
    bool IsPinned() const { return m_pinned.value_or(false); }

    // In window coordinates
    CRect GetCaptionRect() const;
    CRect GetPinRect() const;  // empty without a pin

protected:
    virtual void DrawTitleBarDetail(CDC& dc);  // called after the title is drawn; the base draws the pin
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
