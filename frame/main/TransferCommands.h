#pragma once

#include "platform/windows/CmdTarget.h"

class CMainFrame;
class CFileDialog;

// A main frame's commands that export pages, symbol lists or all settings to another data folder, and import them.
class CTransferCommands : public CCmdTarget {
public:
    explicit CTransferCommands(CMainFrame& frame)
        : m_frame(frame)
    {
    }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnExport(UINT command);
    void OnImportPages();
    void OnImportLists();
    void OnExportSettings();
    void OnImportSettings();

    CMainFrame& m_frame;
};
