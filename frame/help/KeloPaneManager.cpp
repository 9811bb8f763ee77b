/*
 * Keeps a help pane in step with the page that a frame shows. Install must succeed before the
 * other methods are used, since they rely on m_pane. m_wanted holds the sort of page for which the
 * user wants help and m_current the sort now shown; OnPageUrl compares them and passes the result
 * to Show. The user can also close the pane directly, which NoteUsersClosing detects from
 * m_isShown and the pane's actual state.
 */
#include "frame/help/KeloPaneManager.h"

#include "frame/help/FuncTreeDlg.h"
#include "modules/xml/SettingsTable.h"
#include "pages/config/MenuConfig.h"
#include "pages/view/VelDoc.h"
#include "platform/settings/RegConfig.h"
#include "platform/windows/Monitors.h"
#include "web/RedirectUrlWnd.h"

namespace {

constexpr UINT helpPaneId = 6704, showCommand = 6255, dockCommand = 6256;
constexpr CSize firstSize{240, 480};

}  // namespace

const MessageMap CKeloPaneManager::s_messages{
    &CXTPDockingPaneManager::s_messages,
    {
        {CRedirectUrlWnd::WM_PAGE_MAP_CHANGED, &CKeloPaneManager::Rebuild},
        {Command{showCommand, dockCommand}, &CKeloPaneManager::OnToggle},
        {UpdateCommand{showCommand, dockCommand}, &CKeloPaneManager::OnUpdateToggle},
    }};

CKeloPaneManager::CKeloPaneManager()
    : m_directory(std::make_unique<CFuncTreeDlg>())
{
}

CKeloPaneManager::~CKeloPaneManager() = default;

BOOL CKeloPaneManager::Install(CWnd* frame, std::function<std::vector<MenuEntry>()> getMenus)
{
    m_getMenus = std::move(getMenus);
    m_pane = InstallDockingPanes(frame) ? CreatePane(helpPaneId, {CPoint(), firstSize}, xtpPaneDockLeft) : nullptr;
    if (!m_pane || !m_directory->Create(WS_CHILD, {}, frame, helpPaneId))
        return FALSE;
    m_pane->Attach(m_directory.get());
    HidePane(m_pane);
    if (CRedirectUrlWnd* pageMap = CRedirectUrlWnd::Get())
        pageMap->AddListener(GetSafeHwnd());
    return TRUE;
}

// Restores the position of the help pane. KeloHelpDockState holds the side where it is docked, or the rectangle in
// which it floats.
void CKeloPaneManager::LoadState(const CRegConfig& reg, cstr section)
{
    if (const auto size = AttrText<CSize>::Read(reg.Load(section, "KeloHelpDockSize", "")))
        m_pane->SetDockedSize(*size);
    const CString place = reg.Load(section, "KeloHelpDockState", "");
    // A number up to xtpPaneDockBottom is a side, and a rectangle that isn't empty is a floating
    // position. Anything else, such as a missing setting, leaves the pane where Install put it.
    if (const auto side = ParseNumber<unsigned>(place); side && *side <= xtpPaneDockBottom)
        DockPane(m_pane, static_cast<XTPDockingPaneDirection>(*side));
    else if (const auto rect = AttrText<CRect>::Read(place); rect && !rect->IsRectEmpty())
        FloatPane(m_pane, MovedIntoWorkArea(*rect));
    const int mode = reg.Load(section, "KeloHelpDock", 0) ? reg.Load("Setting", "szKeloHelpDocType", 0) : 0;
    // Numbers out of range become the nearest mode: 5 turns into Web, which is 2, and -1 into
    // Closed.
    m_wanted = static_cast<Mode>(std::clamp(mode, 0, static_cast<int>(Mode::Web)));
    Show(false);
}

void CKeloPaneManager::SaveState(const CRegConfig& reg, cstr section)
{
    NoteUsersClosing();
    // Saves whether the user wants the help pane. While the frame shows no page, the pane is closed even if he does.
    reg.Save(section, "KeloHelpDock", m_wanted != Mode::Closed);
    if (m_wanted != Mode::Closed)  // the choice between help for pages and for web pages holds for all users
        reg.Save("Setting", "szKeloHelpDocType", static_cast<int>(m_wanted));
    reg.Save(section, "KeloHelpDockState",
             m_pane->IsFloating() ? AttrText<CRect>::Write(m_directory->GetTopLevelWindow()->GetWindowRect())
                                  : CString(std::to_string(GetPaneDirection(m_pane))));
    reg.Save(section, "KeloHelpDockSize", AttrText<CSize>::Write(m_pane->GetDockedSize()));
}

void CKeloPaneManager::OnPageUrl(const CvelDoc* document)
{
    // Has to come before Show, which would otherwise reopen a pane that the user has closed, as
    // m_isShown would still be true.
    NoteUsersClosing();
    const bool hasPage = document && !document->IsStartPage();
    m_url = hasPage ? document->GetPageUrl().GetUrl() : CString();
    m_current = !hasPage ? Mode::Closed : document->IsWebPage() ? Mode::Web : Mode::Pages;
    // If the user wants help for web pages, an ordinary page without the help flag hides the pane,
    // but m_wanted stays Web, so that the next web page brings it back.
    Show(hasPage && (m_wanted == m_current || (document->GetHelpFlag() && !m_wasClosedByUser)));
}

void CKeloPaneManager::Rebuild()
{
    // A hidden pane needs no refill now, since Show refills it when it next becomes visible.
    if (!m_isShown)
        return;
    m_directory->Rebuild(m_getMenus());
    m_directory->Navigate(m_url);
}

void CKeloPaneManager::OnToggle(UINT command)
{
    if (!m_pane->IsClosed()) {
        HidePane(m_pane);
        return NoteUsersClosing();
    }
    m_wanted = m_current;
    // If the user closed the pane directly, m_isShown may still be true. Clearing it makes Show
    // see a change and refill the tree.
    m_isShown = m_wasClosedByUser = false;
    if (command == dockCommand)
        DockPane(m_pane, GetPaneDirection(m_pane));
    Show(true);
}

void CKeloPaneManager::OnUpdateToggle(CCmdUI* item)
{
    item->Enable(m_current != Mode::Closed);
    item->SetCheck(!m_pane->IsClosed());
}

void CKeloPaneManager::NoteUsersClosing()
{
    if (m_isShown && m_pane->IsClosed()) {
        m_isShown = false;
        m_wasClosedByUser = true;
        m_wanted = Mode::Closed;
    }
}

void CKeloPaneManager::Show(bool isShown)
{
    if (std::exchange(m_isShown, isShown) != isShown && isShown)
        m_directory->Rebuild(m_getMenus());
    if (isShown == (m_pane->IsClosed() != FALSE))
        isShown ? ShowPane(m_pane) : HidePane(m_pane);
    if (isShown)
        m_directory->Navigate(m_url);
}
