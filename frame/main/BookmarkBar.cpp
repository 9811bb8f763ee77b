/*
 * Shows one of several bookmark bars as buttons on a toolbar and runs the bookmarks chosen there.
 * Rebuild loads the bars into m_bars and ShowBar makes buttons for the selected one, while
 * FillFolderMenu fills the menu of a folder only when it opens. m_entries maps command numbers to
 * bookmarks inside m_bars, so its pointers hold only until the bars are loaded again. After a
 * successful change OnSetUp and OnAddPage have the main frames rebuild their bars, so that the
 * others take over the change.
 */
#include "frame/main/BookmarkBar.h"

#include "app/FrameMgrInterface.h"
#include "app/UrlMacros.h"
#include "app/commands/FrameCommands.h"
#include "frame/main/DeskFile.h"
#include "frame/main/MainFrame.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "pages/dialogs/BookmarkDialogs.h"
#include "pages/view/VelDoc.h"
#include "platform/bars/CommandBars.h"
#include "platform/bars/ControlComboBox.h"

using namespace FrameCommand;

namespace {

constexpr UINT IDS_SAVE_PAGE_FIRST = 62929;  // 未存檔的頁面無法加到書籤工具列，是否現在存檔 ?
constexpr UINT IDS_REALLY_DELETE = 37463;    // 確定刪除?
constexpr UINT IDI_BOOKMARK = 25357, IDI_FOLDER = 25358;

CString SectionOf(const CMainFrame& frame)
{
    return GetDeskSection(frame.GetSettingsSection(), "BMBar");
}

// Returns the menu of a bookmark folder, with the folder's command number as its only item. By this number
// FillFolderMenu finds the folder when the menu opens.
CMenu MenuOfFolder(UINT id)
{
    CMenu menu;
    menu.AppendMenu(MF_STRING, id);
    return menu;
}

CString CaptionOf(const CBookmark& bookmark)
{
    // The name is shortened before it is escaped, so that the cut can't split an escaped
    // character.
    return EscapeMnemonics(ShortBookmarkCaption(bookmark.name));
}

UINT IconOf(const CBookmark& bookmark)
{
    return bookmark.IsFolder() ? IDI_FOLDER : IDI_BOOKMARK;
}

}  // namespace

const MessageMap CBookmarkBar::s_messages{
    &CCmdTarget::s_messages,
    {
        {Command{FirstBookmark, LastBookmark}, &CBookmarkBar::OnBookmark},
        {Command{FirstInBookmarkFolder, LastInBookmarkFolder}, &CBookmarkBar::OnBookmark},
        {Notification{CBN_XTP_EXECUTE, BookmarkBarBox}, &CBookmarkBar::OnBarChosen},
        {Command{FrameCommand::AddPageToBookmarks}, &CBookmarkBar::OnAddPage},
        {Command{EditBookmarks, EditBookmarksOfMenu}, &CBookmarkBar::OnSetUp},
        {UpdateCommand{FrameCommand::AddPageToBookmarks}, &CBookmarkBar::OnUpdateSetUp},
        {UpdateCommand{EditBookmarks, EditBookmarksOfMenu}, &CBookmarkBar::OnUpdateSetUp},
        {UpdateCommand{BookmarkBarMenu}, &CBookmarkBar::OnUpdateSetUp},
    }};

// Reads the bookmark bars again and shows the same one as before. Its position may have changed, so it is found by its
// name, or if it has a new name, by its position.
void CBookmarkBar::Rebuild()
{
    // Copied before m_bars is replaced. If B is shown among A, B and C and moves to the end, it is
    // found by its name at 2; if it was renamed, its old position 1 is used. While no bar is
    // shown, the position comes from the settings.
    const CString shownName = m_shown >= 0 && m_shown < std::ssize(m_bars) ? m_bars[m_shown].name : CString();
    const int place = m_shown >= 0 ? m_shown : m_frame.GetReg().Load(SectionOf(m_frame), "LastGroup", 0);
    m_entries.clear();
    m_bars = LoadBookmarkModel();
    const auto named = std::ranges::find(m_bars, shownName, &CBookmark::name);

    auto* box = GetBar()->GetControls()->Find<CXTPControlComboBox>(BookmarkBarBox);
    box->ResetContent();
    for (const CBookmark& bar : m_bars)
        box->AddString(bar.name);
    ShowBar(named == m_bars.end() ? place : static_cast<int>(named - m_bars.begin()));
}

void CBookmarkBar::FillFolderMenu(CMenu& menu) const
{
    // Only a menu with a single item whose number belongs to a folder is filled; other menus stay
    // as they are.
    const auto opened = menu.GetMenuItemCount() == 1 ? m_entries.find(menu.GetMenuItemID(0)) : m_entries.end();
    if (opened == m_entries.end() || !opened->second.bookmark->IsFolder())
        return;
    menu.CreatePopupMenu();
    const std::vector<CBookmark>& children = opened->second.bookmark->children;
    UINT id = opened->second.firstInside;
    // Folders inside this one number their items from here on, right after its own children. If
    // the numbers start at 1000 and there are five children, these get 1000 to 1004, and each
    // subfolder starts at 1005. The subfolders can share numbers because only one of them is open
    // at a time, and opening another overwrites the entries.
    const UINT firstInside = id + static_cast<UINT>(children.size());
    for (const CBookmark& child : children) {
        // When the numbers run out, the remaining bookmarks are left out of the menu.
        if (id > LastInBookmarkFolder)
            return;
        m_entries[id] = {&child, firstInside};
        if (child.IsFolder())
            menu.AppendPopup(CaptionOf(child), MenuOfFolder(id), id);
        else
            menu.AppendMenu(MF_STRING, id, CaptionOf(child));
        menu.Items().back().iconId = IconOf(child);
        ++id;
    }
}

std::optional<CString> CBookmarkBar::GetPrompt(UINT command) const
{
    const auto entry = m_entries.find(command);
    return entry == m_entries.end() ? std::nullopt : std::optional(entry->second.bookmark->name);
}

void CBookmarkBar::OnBookmark(UINT command)
{
    const auto entry = m_entries.find(command);
    if (entry == m_entries.end() || entry->second.bookmark->IsFolder())
        return;
    m_frame.GetCommandStrings().ExecuteFromMenu(entry->second.bookmark->url);
}

void CBookmarkBar::OnBarChosen(NMXTPCONTROL* notice, LRESULT* result)
{
    *result = TRUE;
    // Without a selection GetCurSel returns -1, for which ShowBar takes the first bar.
    ShowBar(static_cast<CXTPControlComboBox*>(notice->pControl)->GetCurSel());
}

void CBookmarkBar::OnAddPage()
{
    const CvelDoc* page = m_frame.GetPageCommands().GetSavedPage(IDS_SAVE_PAGE_FIRST);
    CSingleDBChecker guard;
    // The prefix :: picks the global function. With the using directive above, the plain name
    // would also find the constant in FrameCommand.
    if (page && guard.Check(&m_frame)
        && ::AddPageToBookmarks(&m_frame, m_shown, page->GetTitle(), MacroizeUrl(page->GetUrlForLink().GetUrl())))
        RebuildInAllFrames();
}

void CBookmarkBar::OnSetUp(UINT command)
{
    if (CSingleDBChecker guard; guard.Check(&m_frame) && RunSetUp(command))
        RebuildInAllFrames();
}

// Enables the commands for bookmark bars: a new bar can be made at any time, but a bar can be changed only while it is
// visible.
void CBookmarkBar::OnUpdateSetUp(CCmdUI* item)
{
    const bool isAlwaysUsable = item->m_nID == NewBookmarkBar || item->m_nID == BookmarkBarMenu;
    item->Enable(isAlwaysUsable || (m_shown >= 0 && GetBar()->IsVisible()));
}

void CBookmarkBar::RebuildInAllFrames()
{
    for (int index = 0; IMainFrame* frame = GetFrameMgr()->GetFrameAt(index); ++index) {
        if (auto* mainFrame = dynamic_cast<CMainFrame*>(frame))
            mainFrame->GetBookmarkBar().Rebuild();
    }
}

CVELToolBar* CBookmarkBar::GetBar() const
{
    return static_cast<CVELToolBar*>(m_frame.GetCommandBars()->GetToolBar(BAR_ID));
}

// Shows the bar at `index`. If it was edited by hand it may hold more bookmarks than there are buttons; the rest is not
// shown.
void CBookmarkBar::ShowBar(int index)
{
    // -1 stands for no bar at all. An index out of range, such as 2 after the last of three bars
    // was deleted, becomes 0.
    m_shown = m_bars.empty() ? -1 : index >= 0 && index < std::ssize(m_bars) ? index : 0;
    m_frame.GetReg().Save(SectionOf(m_frame), "LastGroup", m_shown);
    CXTPControls& controls = *GetBar()->GetControls();
    controls.Find<CXTPControlComboBox>(BookmarkBarBox)->SetCurSel(m_shown);
    for (UINT id = FirstBookmark; id <= LastBookmark; ++id)
        controls.Remove(controls.FindControl(id));
    // Drops the numbers of the former buttons and of the folder menus opened from them, which
    // would otherwise still lead to bookmarks of the old bar.
    m_entries.clear();
    if (m_shown < 0)
        return;
    for (UINT id = FirstBookmark; const CBookmark& bookmark : m_bars[m_shown].children) {
        if (id <= LastBookmark)
            AddButton(id++, bookmark);
    }
}

void CBookmarkBar::AddButton(UINT id, const CBookmark& bookmark)
{
    // The folders on the bar all number their contents from the same start, as only one of their
    // menus is open at a time.
    m_entries[id] = {&bookmark, FirstInBookmarkFolder};
    std::unique_ptr<CXTPControl> button = std::make_unique<CXTPControlButton>();
    if (bookmark.IsFolder()) {
        auto folder = std::make_unique<CXTPControlPopup>();
        folder->SetMenu(MenuOfFolder(id));
        button = std::move(folder);
    }
    CXTPControl& added = *GetBar()->GetControls()->Add(std::move(button), id);
    added.SetIconId(IconOf(bookmark));
    added.SetStyle(xtpButtonIconAndCaption);
    added.SetCaption(CaptionOf(bookmark));
    added.SetTooltip(bookmark.name);
    added.SetDescription(bookmark.name);
    added.SetBeginGroup(id == FirstBookmark);
}

bool CBookmarkBar::RunSetUp(UINT command)
{
    switch (command) {
    case NewBookmarkBar: {
        const std::optional<int> added = AddBookmarkBar(&m_frame);
        if (added) {
            // The index in added refers to the stored bars, so m_bars has to be loaded again
            // before ShowBar can use it. The rebuild that follows in OnSetUp finds the new bar by
            // its name and keeps it shown.
            Rebuild();
            ShowBar(*added);
        }
        return added.has_value();
    }
    case FrameCommand::RenameBookmarkBar: return ::RenameBookmarkBar(&m_frame, m_shown);
    case FrameCommand::DeleteBookmarkBar:
        // If the user declines, && skips the deletion, and the result false spares the frames a
        // rebuild.
        return AskUser(&m_frame, LoadString(IDS_REALLY_DELETE)) && ::DeleteBookmarkBar(&m_frame, m_shown);
    case FrameCommand::ArrangeBookmarkBars: return ::ArrangeBookmarkBars(&m_frame, m_shown);
    default: return EditBookmarkBar(&m_frame, m_shown, m_frame.GetMenus().GetPageMenus());
    }
}
