#pragma once

#include "platform/controls/Button.h"
#include "platform/core/String.h"
#include "platform/windows/Wnd.h"

#include <optional>
#include <span>

class CDC;

constexpr UINT AFX_IDW_STATUS_BAR = 59393;

// Styles of a pane
constexpr UINT SBPS_NORMAL = 0;
constexpr UINT SBPS_NOBORDERS = 0x100;  // no divider before the pane
constexpr UINT SBPS_YIELDS = 0x200;     // the pane is a button, which moves into a menu when the frame is narrow
constexpr UINT SBPS_DISABLED = 0x4000000;
constexpr UINT SBPS_STRETCH = 0x8000000;  // the pane takes the room that the others leave

// CXTPStatusBar: the panes along the bottom of a frame: texts, or room for child windows. SetWindowText sets the text
// of the pane with id 0, which is cut where the next pane begins.
class CXTPStatusBar : public CWnd {
public:
    struct Pane {
        UINT id = 0;
        UINT style = SBPS_NORMAL;
        int width = 0;  // pixels; 0: the pane is as wide as its text
        CString text;
        CString tooltip;
        HWND control = {};
        bool visible = true;
        bool isInMenu = false;
        CRect rect;
    };

    CXTPStatusBar();
    ~CXTPStatusBar() override;

    BOOL Create(CWnd* frame, DWORD style = WS_CHILD | WS_VISIBLE, UINT id = AFX_IDW_STATUS_BAR);
    // makes a pane for each id; the one with id 0 gets the room that is left
    BOOL SetIndicators(std::span<const UINT> ids);
    void AddIndicator(UINT id, int index);
    BOOL AddControl(CWnd* child, UINT paneId);  // puts a child window into a pane, which the child then always fills

    // The functions below ignore an index out of range.
    int GetPaneCount() const { return static_cast<int>(m_panes.size()); }
    int CommandToIndex(UINT id) const;  // -1: no such pane
    const Pane* GetPane(int index) const;
    const Pane* HitTest(CPoint point) const;
    CString GetPaneText(int index) const;
    void SetPaneText(int index, cstr text);
    void SetPaneStyle(int index, UINT style);
    void EnablePane(int index, BOOL enable);
    void SetPaneWidth(int index, int width);
    void SetPaneTooltip(int index, cstr tooltip);
    void ShowPane(int index, BOOL show);
    void InvalidatePane(int index);

protected:
    static constexpr int paneMargin = 8;

    virtual void DrawPaneEntry(CDC* dc, const Pane& pane);
    // Finds the pane whose tip is shown at `point`. If the pane has no text for the tip, the frame is asked.
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

    void OnSize(UINT type, int cx, int cy);
    LRESULT OnSetText(WPARAM, LPARAM text);
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();
    void OnMore();
    void OnSizeParent(struct FrameLayout* layout);

    Pane* At(int index);
    void PositionPanes();

    std::vector<Pane> m_panes;
    CButton m_more;  // "»": opens a menu with the buttons that had no room
    std::unique_ptr<class CToolTipCtrl> m_tips;
};
