#pragma once

#include "pages/config/Bookmarks.h"
#include "platform/windows/CmdTarget.h"

class CMainFrame;
class CMenu;
class CVELToolBar;
struct NMXTPCONTROL;

// The tool bar that shows one of the user's bookmark bars, and the commands that set them up.
class CBookmarkBar : public CCmdTarget {
public:
    static constexpr UINT BAR_ID = 25347;

    explicit CBookmarkBar(CMainFrame& frame)
        : m_frame(frame)
    {
    }

    // reads the file again: call it when the user or the bookmarks have changed
    void Rebuild();
    // Fills the menu of a bookmark folder; call it each time before the menu opens.
    void FillFolderMenu(CMenu& menu) const;
    std::optional<CString> GetPrompt(UINT command) const;
    static void RebuildInAllFrames();

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Entry {
        const CBookmark* bookmark = nullptr;  // a bookmark or a folder
        // for a folder: the command number that its first bookmark gets when the folder's menu opens
        UINT firstInside = 0;
    };

    void OnBookmark(UINT command);
    void OnBarChosen(NMXTPCONTROL* notice, LRESULT* result);
    void OnAddPage();
    void OnSetUp(UINT command);
    void OnUpdateSetUp(CCmdUI* item);

    CVELToolBar* GetBar() const;
    void ShowBar(int index);
    void AddButton(UINT id, const CBookmark& bookmark);
    bool RunSetUp(UINT command);

    CMainFrame& m_frame;
    BookmarkModel m_bars;
    int m_shown = -1;
    // the bookmark or folder behind each command number; menus that are never open together share numbers
    mutable std::map<UINT, Entry> m_entries;
};
