#pragma once

#include "platform/controls/ToolTipCtrl.h"
#include "platform/drawing/ImageList.h"

// The row of buttons for the most used frequencies. The buttons send their commands to the owner.
class CFrequencyStrip : public CWnd {
public:
    BOOL Create(CWnd* parent, CWnd* owner);
    void SetFrequency(int frequency);

    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr int NO_BUTTON = -1;

    void OnPaint();
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave() { SetHotButton(NO_BUTTON); }
    void OnLButtonDown(UINT flags, CPoint point);

    CRect GetButtonRect(int button) const;  // where the button is; empty: it does not fit
    int HitTest(CPoint point) const;
    void SetHotButton(int button);

    CImageList m_images;
    CToolTipCtrl m_tips;
    int m_frequency = 0;
    int m_hotButton = NO_BUTTON;
};
