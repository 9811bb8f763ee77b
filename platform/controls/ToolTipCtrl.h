#pragma once

#include "platform/controls/Control.h"
#include "platform/windows/MessageLoop.h"

constexpr DWORD TTS_ALWAYSTIP = 0x1, TTS_NOPREFIX = 0x2;  // TTS_ALWAYSTIP and TTS_NOPREFIX always hold
constexpr int TTDT_AUTOPOP = 2, TTDT_INITIAL = 3;
constexpr int TTN_NEEDTEXT = -520;

// A place that has a tip. Without a text, `hwnd` is asked by TTN_NEEDTEXT each time the tip is to be shown.
struct TOOLINFO {
    HWND hwnd;
    UINT_PTR uId = 0;
    CRect rect;  // in the client area of the window under the pointer; empty: all of it
    CString lpszText;
};

// TTN_NEEDTEXT; hdr.idFrom is the tool's id. An empty text shows no tip.
struct TOOLTIPTEXT {
    NMHDR hdr;
    CString lpszText;
};

// Shows a slip of text where the pointer rests on one of its tools. It follows the pointer by itself.
class CToolTipCtrl : public CControl {
public:
    BOOL Create(CWnd* parent, DWORD style = 0);

    // A whole control, whose parent is asked when there is no text; or a rectangle of a window, which is asked itself.
    BOOL AddTool(CWnd* window, cstr text = "", const CRect* rect = nullptr, UINT_PTR id = 0);
    // The window tells its tools itself, by CWnd::OnToolHitTest.
    void AddHitTestTool(CWnd* window);
    void DelTool(CWnd* window, UINT_PTR id = 0);
    void DelAllTools();
    int GetToolCount() const { return static_cast<int>(m_tools.size()); }
    void UpdateTipText(cstr text, CWnd* window, UINT_PTR id = 0);

    void Activate(BOOL active);
    void SetDelayTime(int which, int ms);
    void SetMaxTipWidth(int pixels) { m_maxWidth = pixels; }
    void Pop();  // hides the tip until the pointer comes to another tool

    // For who decides alone when a tip shows: below the point, until Pop.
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
    std::optional<TOOLINFO> m_current;  // under the pointer
    HWND m_hwndUnderPointer;
    std::unique_ptr<CMessageHook> m_endingInput;  // while a tip waits or shows
    bool m_active = true;
    int m_initialMs = 500;
    int m_autoPopMs = 8000;
    int m_maxWidth = 480;
};
