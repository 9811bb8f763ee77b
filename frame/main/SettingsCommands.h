#pragma once

#include "platform/windows/CmdTarget.h"

class CMainFrame;

// A main frame's simple commands for settings and help. Commands of the application manager are passed on to it.
class CSettingsCommands : public CCmdTarget {
public:
    explicit CSettingsCommands(CMainFrame& frame)
        : m_frame(frame)
    {
    }

    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnColorStyle(UINT command);
    void OnUpdateColorStyle(CCmdUI* item);
    void OnViewMode(UINT command);
    void OnUpdateHiddenMode(CCmdUI* item);
    void OnEditSymbolLists();
    void OnEditColumnSets();
    void OnSystemParameters();
    void OnSymbolColors();
    void OnFieldColors();
    void OnUpDownColors();
    void OnMacInfo();
    void OnAbout(UINT command);
    void OnUpdateAgreement(CCmdUI* item);
    void OnHelp();
    void OnUpdateHelp(CCmdUI* item);

    CMainFrame& m_frame;
};
