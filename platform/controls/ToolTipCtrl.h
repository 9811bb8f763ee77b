#pragma once

#include "platform/controls/Control.h"
#include "platform/windows/MessageLoop.h"

// Every tool tip control behaves as if it had these two styles.
constexpr DWORD TTS_ALWAYSTIP = 0x1, TTS_NOPREFIX = 0x2;
constexpr int TTDT_AUTOPOP = 2, TTDT_INITIAL = 3;
constexpr int TTN_NEEDTEXT = -520;

// TOOLINFO: a place that has a tip. Without a text, `hwnd` is asked by TTN_NEEDTEXT each time the tip is to be shown.
struct TOOLINFO {
    HWND hwnd;
    UINT_PTR uId = 0;
    CRect rect;  // the part of the window that has this tip, in client coordinates; empty: the whole window
    CString lpszText;
};

// TOOLTIPTEXT: sent with TTN_NEEDTEXT, for the handler to fill in the text. hdr.idFrom is the tool's id. An empty text
// shows no tip.
struct TOOLTIPTEXT {
    NMHDR hdr;
    CString lpszText;
};

// Shows a short text beside the pointer while that rests on one of the tools.
class CToolTipCtrl : public CControl {
public:
    BOOL Create(CWnd* parent, DWORD style = 0);

    // Adds a tool: a place that shows a tip. Without `rect` the whole control is the tool, and its parent is asked for
    // a missing text. With `rect` a part of `window` is the tool, and the window itself is asked.
    BOOL AddTool(CWnd* window, cstr text = "", const CRect* rect = nullptr, UINT_PTR id = 0);
    // Shows tips for the tools that `window` names itself, by CWnd::OnToolHitTest.
    void AddHitTestTool(CWnd* window);
    void DelTool(CWnd* window, UINT_PTR id = 0);
    void DelAllTools();
    int GetToolCount() const { return static_cast<int>(m_tools.size()); }
    void UpdateTipText(cstr text, CWnd* window, UINT_PTR id = 0);

    void Activate(BOOL active);
    void SetDelayTime(int which, int ms);
    void SetMaxTipWidth(int pixels) { m_maxWidth = pixels; }
    void Pop();  // hides the tip until the pointer comes to another tool

    // Shows a tip below the point until Pop, for callers that decide themselves when it shows.
    void ShowTip(cstr text, CPoint screenPoint);

protected:
    void Paint(CDC& dc) override;
    COLORREF GetBorderColor() const override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnTimer(UINT_PTR id);

private:
    struct Tool {
        HWND window;
        UINT_PTR id = 0;
        std::optional<CRect> rect;
        CString text;
        bool byHitTest = false;
    };

    static void OnAnyMouseMove(const MSG& message);
    Tool* FindTool(const CWnd* window, UINT_PTR id);
    std::optional<TOOLINFO> ToolAt(HWND window, CPoint point) const;
    void PointerMoved(HWND window, CPoint point);
    void ShowTipOfTool();

    std::vector<Tool> m_tools;
    std::optional<TOOLINFO> m_current;  // the tool under the pointer
    HWND m_hwndUnderPointer;
    // m_endingInput closes the tip at the next key or press. Null while no tip is shown or about to be.
    std::unique_ptr<CMessageHook> m_endingInput;
    bool m_active = true;
    int m_initialMs = 500;
    int m_autoPopMs = 8000;
    int m_maxWidth = 480;
};
