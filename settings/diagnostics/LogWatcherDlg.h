#pragma once

#include "platform/controls/ListCtrl.h"
#include "platform/dialogs/XTResizeDialog.h"
#include "platform/settings/FolderWatch.h"
#include "settings/diagnostics/LogLine.h"

// Shows the program's log of today, the newest line first, and new lines as they are written. Closing only hides the
// window.
class CLogWatcherDlg : public CXTResizeDialog {
public:
    static constexpr UINT TEMPLATE = 387;

    void Open(CWnd* owner);

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT WM_FOLDER_CHANGED = WM_USER + 421;

    // Messages
    void OnDestroy();
    void OnFolderChanged();
    void OnChooseFolder();
    void OnOpenLog();
    void OnColumnClick(NMLISTVIEW* click);
    void Reload();

    Path TodaysFile() const;
    void WatchFolder(const Path& folder);
    void ReadNewLines();
    bool TakeLimit();

    Path m_folder;
    Path m_file;
    CString m_caption;
    std::size_t m_readBytes = 0;
    int m_limit = 1000;
    int m_sortColumn = -1;
    bool m_sortsUp = true;
    CListCtrl m_list;
    std::unique_ptr<CFolderWatch> m_watch;
};
