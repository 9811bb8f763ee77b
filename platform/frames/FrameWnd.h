#pragma once

#include "platform/menus/Accelerators.h"
#include "platform/windows/Wnd.h"

#include <functional>
#include <memory>

class CDocument;
class CFrameWnd;
class CView;
class CXTPCommandBars;

constexpr DWORD FWS_ADDTOTITLE = 0x8000;     // the frame's title shows the name of the active document
constexpr UINT AFX_IDW_PANE_FIRST = 0xE900;  // id of the child window that fills the frame between its bars
constexpr UINT AFX_IDS_IDLEMESSAGE = 57345;

// CCreateContext: what a new frame contains. The frame and its view get it as their creation parameter.
struct CCreateContext {
    std::function<std::unique_ptr<CView>()> makeView;
    CDocument* m_pCurrentDoc = nullptr;
};

// A window with bars around one main child. Commands go to the active view and its document, then to the frame, then to
// the application. It deletes itself with its window: make it with `new`, and keep its handle.
class CFrameWnd : public CWnd {
public:
    CFrameWnd();
    ~CFrameWnd() override;

    // Creates the frame's window. Its title and accelerators come from the resources of that number, where they exist.
    virtual BOOL LoadFrame(UINT resourceId, DWORD style = WS_OVERLAPPEDWINDOW | FWS_ADDTOTITLE, CWnd* parent = nullptr,
                           CCreateContext* context = nullptr);
    BOOL LoadAccelTable(UINT resourceId) { return m_accelerators.Load(resourceId); }
    virtual void ActivateFrame(int showCommand = -1);
    void InitialUpdateFrame(CDocument* document, BOOL makeVisible);
    virtual void RecalcLayout(BOOL notify = TRUE);

    virtual CFrameWnd* GetActiveFrame() { return this; }
    CView* GetActiveView() const;
    void SetActiveView(CView* view, BOOL notify = TRUE);
    virtual CDocument* GetActiveDocument();

    const CString& GetTitle() const { return m_title; }
    void SetTitle(cstr title) { m_title = title; }
    virtual void OnUpdateFrameTitle(BOOL addToTitle);

    // The help text of a command. The status bar shows it.
    virtual void GetMessageString(UINT id, CString& message) const;
    void SetMessageText(cstr text);
    CWnd* GetMessageBar();

    void ShowControlBar(CWnd* bar, BOOL show);  // shows or hides a bar, such as the status bar

    // Menu bar and tool bars; GetCommandBars returns null until InitCommandBars.
    BOOL InitCommandBars();
    BOOL InitCommandBars(std::unique_ptr<CXTPCommandBars> commandBars);
    CXTPCommandBars* GetCommandBars() const { return m_commandBars.get(); }

    BOOL IsFrameWnd() const override { return TRUE; }
    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override;
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    // Makes the frame's main child: by default the view that `context` names.
    virtual BOOL OnCreateClient(CREATESTRUCT* create, CCreateContext* context);
    void PostNcDestroy() override;

    int OnCreate(CREATESTRUCT* create);
    void OnClose();
    void OnDestroy();
    void OnSize(UINT type, int cx, int cy);
    void OnShowWindow(BOOL shown);
    void OnSetFocus(CWnd* oldFocus);
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();
    void OnRecalcParent();
    void OnSetMessageString(UINT id);

    CString m_title;
    CAcceleratorTable m_accelerators;
    std::unique_ptr<CXTPCommandBars> m_commandBars;
    HWND m_activeView = {};
    bool m_inLayout = false;
};

using CXTPFrameWnd = CFrameWnd;
