#pragma once

#include "platform/bars/FrameLayout.h"
#include "platform/windows/Wnd.h"

// A panel along the foot or another side of a frame, hidden at first. Derived classes make their child windows and lay
// them out on WM_SIZE.
class CControlBar : public CWnd {
public:
    explicit CControlBar(Side side = Side::Bottom)
        : m_side(side)
    {
    }

    BOOL Create(CWnd& frame, UINT id);

    BOOL IsVisible() const { return m_visible; }
    void SetVisible(BOOL visible);
    void SetHeight(int height);

protected:
    void OnDestroy();
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    BOOL OnEraseBkgnd(CDC* dc);
    void OnSizeParent(FrameLayout* layout);

    void Rearrange();

    const Side m_side;
    int m_height = 100;
    bool m_visible = false;
};
