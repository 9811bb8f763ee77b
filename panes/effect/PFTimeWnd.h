#pragma once

#include "panes/effect/EffectModeData.h"
#include "platform/drawing/ImageList.h"
#include "platform/windows/Wnd.h"

// The bar that names a performance pane's period. Its button opens a menu of usual periods, which sends the chosen one
// as a command.
class CPFTimeWnd : public CWnd {
public:
    static constexpr int HEIGHT = 20;

    void SetRange(DateRange period);  // shows `period` as the window's text

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();
    void OnLButtonDown(UINT flags, CPoint point);

    CImageList m_images;
    CRect m_button;
};
