#pragma once

#include "platform/bars/FloatingWnd.h"
#include "platform/bars/FrameLayout.h"
#include "platform/controls/ToolTipCtrl.h"

#include <optional>

// A bar at an edge of a main frame, or floating over it. It has a grip with buttons, and can be dragged by it.
// It only reports what the user did; CTradePaneManager moves it.
class CTradePane : public CWnd {
public:
    struct Button {
        UINT iconId;
        UINT tipId;
        std::function<void()> action;
    };

    bool Create(CWnd& frame, int id, cstr title, UINT placesMenuId);
    // Adds a button; the close button stays last.
    void AddButton(Button button) { m_buttons.push_back(std::move(button)); }

    // Makes `content` a child of the pane. With `fixedSize` the user can't resize it.
    void SetContent(CWnd& content, std::optional<CSize> fixedSize);
    bool HasContent() const { return FromHandle(m_content) != nullptr; }

    void Dock(Side side);
    void Float(std::optional<CPoint> screenTopLeft = {});
    void Show(bool isShown);
    bool IsShown() const { return m_isShown; }
    bool IsFloating() const { return m_isFloating; }
    Side GetSide() const { return m_side; }  // the docked side; while floating, the side where it will dock again

    // the bar's width when docked at the left or right, and its height when docked at the top or bottom
    CSize GetDockedSize() const { return m_dockedSize; }
    void SetDockedSize(CSize size) { m_dockedSize = size; }
    void TakeRoom(CRect& free);

    std::function<void()> m_onClose;
    std::function<void()> m_onCaptionRightClick;  // called for the caption that the pane has while it floats
    // Called after a drag; no `edge`: dropped away from all edges.
    std::function<void(std::optional<Side> edge, CPoint screen)> m_onDropped;

protected:
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    enum class Drag { None, Grip, Splitter };

    struct Parts {
        CRect splitter, grip, content;
    };

    // Messages
    void OnPaint();
    void OnSize();
    void OnLButtonDown(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnCaptureChanged() { m_drag = Drag::None; }
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);
    void OnContextMenu(CWnd* clicked, CPoint screen);

    Parts GetParts() const;
    // GetFirstButton leaves out button 0, which closes the pane, while the pane floats: its caption has such a button.
    int GetFirstButton() const { return m_isFloating ? 1 : 0; }
    CRect GetButtonRect(int index) const;
    int ButtonAt(CPoint point) const;  // index of the button at `point`; -1: none
    std::optional<Side> EdgeAt(CPoint screen) const;
    void MoveSplitter(CPoint point);
    void LayOutFrame() const;

    HWND m_frame, m_content;
    UINT m_placesMenuId = 0;
    std::vector<Button> m_buttons;
    CToolTipCtrl m_tips;
    CFloatingWnd m_floater;
    Side m_side = Side::Bottom;
    bool m_isShown = false, m_isFloating = false;
    std::optional<CSize> m_fixedSize;
    static constexpr CSize usualSize{460, 170};
    CSize m_dockedSize = usualSize;
    Drag m_drag = Drag::None;
    CPoint m_dragStart;
};
