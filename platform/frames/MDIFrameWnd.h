#pragma once

#include "platform/frames/FrameWnd.h"

class CMDIChildWnd;

// A frame whose client area is a stack of child frames: the active one fills it, the others are hidden.
// Commands go to the active child first.
class CMDIFrameWnd : public CFrameWnd {
public:
    CMDIFrameWnd();
    ~CMDIFrameWnd() override;

    CMDIChildWnd* MDIGetActive() const;
    // Shows a child frame and makes it the active one; null: none is active. The old child is told before the new one.
    void MDIActivate(CMDIChildWnd* child);
    CWnd* GetMDIClient() const;

    CFrameWnd* GetActiveFrame() override;
    CDocument* GetActiveDocument() override;
    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override;

protected:
    BOOL OnCreateClient(CREATESTRUCT* create, CCreateContext* context) override;
    void OnSetFocus(CWnd* oldFocus);
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    class CClient;

    std::unique_ptr<CClient> m_client;
    HWND m_activeChild = {};
};

using CXTPMDIFrameWnd = CMDIFrameWnd;

// CMDIChildWnd: a child frame, without caption and border. The parent given to LoadFrame must be the CMDIFrameWnd.
class CMDIChildWnd : public CFrameWnd {
public:
    BOOL LoadFrame(UINT resourceId, DWORD style, CWnd* mdiFrame, CCreateContext* context) override;
    void ActivateFrame(int showCommand = -1) override;
    void OnUpdateFrameTitle(BOOL addToTitle) override;
    CMDIFrameWnd* GetMDIFrame() const;

protected:
    // Called when the active child changes. By default gives the active view the focus, and renews the titles.
    virtual void OnMDIActivate(BOOL activate, CWnd* activated, CWnd* deactivated);
    void OnDestroy();
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    friend class CMDIFrameWnd;
};
