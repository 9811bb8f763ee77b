/*
 * Manages the tab strip of a page set: it switches, inserts, reorders, renames, deletes and
 * rotates pages. The page list and the active index belong to the view's CMultiPageData, so the
 * handlers change them there and nothing is cached here. Commands that alter the set end in
 * Changed, which shows the active page and marks the set as modified; a mere switch goes through
 * SwitchPage. Dialogs come before any change, so cancelling one leaves the pages as they were.
 */
#include "pages/view/PageTabs.h"

#include "app/commands/PageCommands.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "pages/model/PageErrors.h"
#include "pages/view/PageServices.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/TabDialogs.h"
#include "platform/menus/Menu.h"

using namespace PageCommand;

namespace {

constexpr UINT IDS_TOO_MANY_PAGES = 35089;  // 至多只能有%d個標籤，若確定加入，超過的內容會自動被剔除！是否繼續？
constexpr UINT IDS_DELETE_TAB = 59333;      // 刪除標籤
constexpr UINT IDS_ASK_DELETE_TAB = 21710;  // 確定要刪除標籤?
constexpr UINT IDM_PAGE_TABS = 21700;
constexpr UINT stripId = 9301;
constexpr UINT_PTR rotationTimer = 6149;

// Loads the pages to insert. `source` is a page file, a link file or an address.
Result<LoadedPage> LoadPageToInsert(cstr source)
{
    const Result<CString> text = IsUrlText(source) ? Result<CString>(source) : GetDocOriUrlFromFile(source);
    if (!text)
        return text.error();
    CPageUrl url;
    if (!url.Parse(*text) || url.GetKind() != UrlKind::Page)
        return Error{IDS_BAD_URL, {}};
    return LoadPage(url.GetPath());
}

}  // namespace

const MessageMap CPageTabs::s_messages{&CCmdTarget::s_messages,
                                       {
                                           {Command{InsertBlankTab}, &CPageTabs::OnInsertBlank},
                                           {Command{InsertPageTab}, &CPageTabs::OnInsertFile},
                                           {Command{ReorderTabs}, &CPageTabs::OnReorder},
                                           {Command{DeleteTab}, &CPageTabs::OnDelete},
                                           {Command{RenameTab}, &CPageTabs::OnRename},
                                           {Command{ShowTabs}, &CPageTabs::OnShowTabs},
                                           {Command{NextPage}, &CPageTabs::OnNextPage},
                                           {Command{SetRotation}, &CPageTabs::OnSetRotation},
                                           {UpdateCommand{InsertBlankTab, ShowTabs}, &CPageTabs::OnUpdateCommand},
                                           {UpdateCommand{SetRotation}, &CPageTabs::OnUpdateCommand},
                                       }};

BOOL CPageTabs::Create()
{
    for (const auto& page : Pages().pages) {
        // Each name is stored before the next is chosen, so that two unnamed pages can be told
        // apart.
        if (page->Name.empty())
            page->Name = Pages().MakeUniquePageName(m_view.GetViewDocument()->GetTitle());
    }
    return m_strip.Create(CMultiDocTabCtrl::Orientation::Upright, {}, &m_view, stripId);
}

void CPageTabs::Place(const CRect& rect)
{
    m_strip.MoveWindow(rect);
    // SW_SHOWNA shows the strip without activating it. An empty rectangle is how the caller hides
    // it.
    m_strip.ShowWindow(rect.IsRectEmpty() ? SW_HIDE : SW_SHOWNA);
}

void CPageTabs::Refresh()
{
    m_strip.SetTabs(Pages().GetPageNames(), Pages().Active);
}

void CPageTabs::ShowMenu(CPoint screenPoint)
{
    CPoint clicked = screenPoint;
    m_strip.ScreenToClient(&clicked);
    if (const int index = m_strip.HitTest(clicked); index >= 0)
        SwitchPage(index);  // the menu's commands apply to the page that is shown
    CMenu menu;
    // Page items have the IDs 1 to MAX_PAGES, because TrackPopupMenu returns 0 when nothing was
    // chosen. The page with index 2 gets ID 3 and is posted as 2 again. Greater results are taken
    // as commands, so a command in this menu must have an ID above MAX_PAGES.
    for (int index = 0; index < Pages().GetPageCount(); ++index)
        menu.AppendMenu(index == Pages().Active ? MF_CHECKED : MF_STRING, index + 1,
                        EscapeMnemonics(Pages().GetPage(index)->Name));
    menu.AppendMenu(MF_SEPARATOR);
    CMenu commands = CMenu::LoadPopup(IDM_PAGE_TABS);
    for (MenuItem& item : commands.Items()) {
        CCmdUI state(item.id);
        // The states are queried after the switch above, so that they describe the page to which
        // the commands will apply.
        state.DoUpdate(&m_view, TRUE);
        item.enabled = state.IsEnabled();
        item.checked = state.GetCheck() != 0;
    }
    menu.AppendItemsOf(commands);

    const UINT chosen = menu.TrackPopupMenu(TPM_RETURNCMD | TPM_NONOTIFY, screenPoint.x, screenPoint.y, &m_view);
    if (chosen > CMultiPageData::MAX_PAGES)
        m_view.PostMessage(WM_COMMAND, chosen);
    else if (chosen > 0)
        m_view.PostMessage(CMultiDocTabCtrl::WM_TAB_CHOSEN, chosen - 1);
}

void CPageTabs::SwitchPage(int index)
{
    // An index for which there is no page is ignored, as is the page already shown.
    if (index == Pages().Active || !Pages().GetPage(index))
        return;
    Pages().Active = index;
    m_view.ShowActivePage();
    // A switch during rotation is not the user's change, so it does not mark the set as modified.
    m_view.GetPageState().isRotating ? m_view.TellBarsSoon() : m_view.SetPageModified(Modified::View);
}

void CPageTabs::RotateToNextPage()
{
    // The remainder leads from the last page back to the first. With a single page it gives the
    // active one, and SwitchPage does nothing.
    SwitchPage((Pages().Active + 1) % Pages().GetPageCount());
}

void CPageTabs::OnNextPage()
{
    RotateToNextPage();
    m_view.TakeChoice();
}

void CPageTabs::UpdateRotation()
{
    if (Pages().Rotate)
        m_view.SetTimer(rotationTimer, Pages().RotateTimer * 1000);
    else
        m_view.KillTimer(rotationTimer);
}

void CPageTabs::OnInsertBlank()
{
    if (!m_view.CheckRoomForTabs(1))
        return;
    auto page = std::make_shared<CPageData>();
    do
        page->Name = CvelDoc::NextUntitledTitle();
    while (Pages().HasPageName(page->Name));
    InsertAfterActive({std::move(page)});
}

void CPageTabs::OnInsertFile()
{
    const std::optional<CString> source =
        AskAlone(m_view, [this] { return GetPageServices().askPageToInsert(m_view); });
    if (!source)
        return;
    const Result<LoadedPage> loaded = LoadPageToInsert(*source);
    if (!loaded)
        return ShowOpenError(&m_view, *source, loaded.error());
    if (loaded->notice)
        ShowError(&m_view, *loaded->notice);
    if (!m_view.CheckRoomForTabs(loaded->pages->GetTabCount()))
        return;

    std::vector<std::shared_ptr<CPageData>> pages = loaded->pages->pages;
    // With room for 3 pages and 5 in the file, the user is asked first; if he agrees, only the
    // first 3 are inserted, otherwise none.
    if (const int room = CMultiPageData::MAX_PAGES - Pages().GetPageCount(); std::ssize(pages) > room) {
        if (!AskUser(&m_view, Format(LoadString(IDS_TOO_MANY_PAGES), CMultiPageData::MAX_PAGES)))
            return;
        pages.resize(room);
    }
    for (const auto& page : pages) {
        if (page->Name.empty())
            page->Name = ResolvePath(*source).stem().string();
    }
    InsertAfterActive(std::move(pages));
}

void CPageTabs::OnReorder()
{
    const auto order = AskAlone(m_view, [this] { return AskTabOrder(&m_view, Pages().GetPageNames()); });
    if (!order || std::ssize(*order) != Pages().GetPageCount())
        return;
    // The copy is needed because the list is overwritten in place. If the old indexes 2, 0, 1 are
    // chosen, page 0 moves to place 1, and an Active of 0 becomes 1, so that the same page stays
    // active.
    const auto before = Pages().pages;
    for (std::size_t place = 0; const OrderedTab& tab : *order) {
        before[tab.oldIndex]->Name = tab.title;
        Pages().pages[place++] = before[tab.oldIndex];
    }
    Pages().Active =
        static_cast<int>(std::ranges::find(*order, Pages().Active, &OrderedTab::oldIndex) - order->begin());
    Changed();
}

void CPageTabs::OnDelete()
{
    if (!Confirm(m_view, IDS_ASK_DELETE_TAB, IDS_DELETE_TAB))
        return;
    Pages().pages.erase(Pages().pages.begin() + Pages().Active);
    // The page before the deleted one becomes active, or the new first page if the first was
    // deleted. IsEnabled allows this command only with more than one page, which leaves at least
    // one in the list.
    Pages().Active = std::max(0, Pages().Active - 1);
    Pages().ShowTab = Pages().GetPageCount() > 1;
    Changed();
}

void CPageTabs::OnRename()
{
    const CString name = Pages().GetActivePage()->Name;
    const auto chosen = AskAlone(m_view, [&] { return AskTabName(&m_view, name, Pages().GetPageNames()); });
    if (!chosen)
        return;
    Pages().GetActivePage()->Name = *chosen;
    Changed();
}

void CPageTabs::OnShowTabs()
{
    Pages().ShowTab = !Pages().ShowTab;
    Changed();
}

void CPageTabs::OnSetRotation()
{
    const auto chosen = AskAlone(m_view, [this] {
        return AskTabRotation(&m_view, {Pages().Rotate, Pages().RotateTimer});
    });
    if (!chosen)
        return;
    Pages().Rotate = chosen->isOn;
    // The value is limited while it still has 64 bits. A cast first would turn 4294967297 seconds
    // into 1.
    Pages().RotateTimer = static_cast<int>(
        std::clamp<std::int64_t>(chosen->secs, CMultiPageData::ROTATE_SECS.min, CMultiPageData::ROTATE_SECS.max));
    UpdateRotation();
    Changed();
}

void CPageTabs::OnUpdateCommand(CCmdUI* item)
{
    item->Enable(IsEnabled(item->m_nID));
    if (item->m_nID == ShowTabs)
        item->SetCheck(Pages().ShowTab);
}

bool CPageTabs::IsEnabled(UINT command) const
{
    const int count = Pages().GetPageCount();
    // While the pages rotate, only the rotation command stays enabled, so that the user can still
    // stop it.
    if (!m_view.IsEditable() || (m_view.GetPageState().isRotating && command != SetRotation))
        return false;
    switch (command) {
    case InsertBlankTab: return count < CMultiPageData::MAX_PAGES;
    // The service is a null pointer until the program sets it, and OnInsertFile calls it without a
    // check.
    case InsertPageTab: return count < CMultiPageData::MAX_PAGES && GetPageServices().askPageToInsert;
    // Only a single page leaves the choice to the user: inserting pages turns the tabs on, and
    // deleting down to one turns them off.
    case ShowTabs: return count == 1;
    case RenameTab: return true;
    default: return count > 1;
    }
}

CMultiPageData& CPageTabs::Pages() const
{
    return m_view.GetPages();
}

void CPageTabs::InsertAfterActive(std::vector<std::shared_ptr<CPageData>> pages)
{
    // The first inserted page becomes the active one. With A, B, C and A active, inserting X and Y
    // gives A, X, Y, B, C with X active.
    int index = ++Pages().Active;
    for (auto& page : pages) {
        // Each page is named just before it joins the list, so that the check for the next one
        // also covers the pages inserted before it.
        page->Name = Pages().MakeUniquePageName(page->Name);
        Pages().pages.insert(Pages().pages.begin() + index++, std::move(page));
    }
    Pages().ShowTab = true;
    Changed();
}

void CPageTabs::Changed()
{
    // Active may now stand for another page, so the view is brought up to date before the set is
    // marked as modified.
    m_view.ShowActivePage();
    m_view.SetPageModified(Modified::Settings);
}
