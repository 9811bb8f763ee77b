/*
 * Carries out commands for the page set or its active page, and sets the state of their menu items
 * and indicators. The lock, cross line and font handlers change the page data first and mark the
 * page as modified last, with the level Settings for the lock and View for the other two. The
 * reset is left to the document. The object holds only a reference to the view, which must outlive
 * it.
 */
#include "pages/view/PageOptions.h"

#include "app/MainFrameInterface.h"
#include "app/UrlMacros.h"
#include "app/commands/PageCommands.h"
#include "app/commands/PaneCommands.h"
#include "pages/view/PageSplitWnd.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"

const MessageMap CPageOptions::s_messages{
    &CCmdTarget::s_messages,
    {
        {Command{PageCommand::Lock}, &CPageOptions::OnLock},
        {Command{PageCommand::CrossLine}, &CPageOptions::OnCrossLine},
        {Command{PaneCommand::DefaultFonts}, &CPageOptions::OnDefaultFonts},
        {Command{PaneCommand::RestoreSystemPage, PageCommand::ResetSystemPage}, &CPageOptions::OnResetSystemPage},
        {UpdateCommand{PageCommand::Lock}, &CPageOptions::OnUpdateCommand},
        {UpdateCommand{PageCommand::CrossLine}, &CPageOptions::OnUpdateCommand},
        {UpdateCommand{PaneCommand::RestoreSystemPage, PageCommand::ResetSystemPage}, &CPageOptions::OnUpdateCommand},
        {UpdateCommand{PageCommand::SyncIndicator, PageCommand::LockIndicator}, &CPageOptions::OnUpdateCommand},
    }};

void CPageOptions::OnLock()
{
    m_view.GetPages().Lock = !m_view.GetPages().Lock;
    m_view.GetActivePageSplit()->UpdateFrames();
    m_view.SetPageModified(Modified::Settings);
}

void CPageOptions::OnCrossLine()
{
    CPageData& page = *m_view.GetActivePageData();
    page.ShowCrossLine = !page.ShowCrossLine;
    m_view.SetPageModified(Modified::View);
}

// Covers the tabs of all pages, also those not shown, but only the settings of each tab's active
// mode; a tab without such settings is skipped. The message goes out after the loop, so that every
// window that handles it finds the fonts already reset.
void CPageOptions::OnDefaultFonts()
{
    for (const auto& page : m_view.GetPages().pages) {
        for (const CPaneData* tab : page->GetTabs()) {
            if (CModeData* settings = tab->GetActiveModeData())
                settings->m_font = CFontSize();
        }
    }
    m_view.SendMessageToDescendants(WM_FONTS_CHANGED);
    m_view.SetPageModified(Modified::View);
}

void CPageOptions::OnResetSystemPage()
{
    m_view.GetViewDocument()->ResetSystemPage();
}

void CPageOptions::OnUpdateCommand(CCmdUI* item)
{
    const CPageData& page = *m_view.GetActivePageData();
    switch (item->m_nID) {
    // A negative sync ID means that the pane is in no group.
    case PageCommand::SyncIndicator: return item->Enable(page.GetActivePaneData(page.Active)->GetSyncID() >= 0);
    case PageCommand::ZoomIndicator: return item->Enable(m_view.IsPaneZoomed());
    case PageCommand::LockIndicator: return item->Enable(!m_view.IsEditable());
    case PaneCommand::RestoreSystemPage:
    case PageCommand::ResetSystemPage:
        return item->Enable(!GetRcFileName(m_view.GetViewDocument()->GetPageUrl().GetPath()).empty());
    case PageCommand::CrossLine: item->Enable(); return item->SetCheck(page.ShowCrossLine);
    // The item is disabled on a system page, but its check mark still shows the value of Lock.
    case PageCommand::Lock: item->Enable(!m_view.GetPages().System); return item->SetCheck(m_view.GetPages().Lock);
    }
}
