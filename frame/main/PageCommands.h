#pragma once

#include "frame/main/RecentPages.h"
#include "platform/windows/CmdTarget.h"

class CMainFrame;
class CMenu;
class CvelDoc;

// A main frame's commands that make, find and remember pages: new, open, recent pages, favourites, page numbers.
class CPageCommands : public CCmdTarget {
public:
    explicit CPageCommands(CMainFrame& frame);

    CRecentFileMgr& GetRecentPages() { return m_recent; }
    void FillRecentPages(CMenu& menu) const;  // puts the recent pages in place of their placeholder

    // Saves the shown page if needed, so that a link can lead to its file, and returns it. Null if that fails or the
    // user cancels.
    CvelDoc* GetSavedPage(UINT questionId);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnNewPage();
    void OnOpenPage();
    void OnRecentPage(UINT command);
    void OnUpdateRecentPage(CCmdUI* item);
    void OnAddFavorite();
    void OnUpdateAddFavorite(CCmdUI* item);
    void OnShowFavorites();
    void OnUpdateShowFavorites(CCmdUI* item);
    void OnDialog(UINT command);

    static void OnPageVisited(CvelDoc& document);
    static void OnPageSaved(CvelDoc& document);
    CvelDoc* GetActiveDocument() const;

    CMainFrame& m_frame;
    CRecentFileMgr m_recent;
};
