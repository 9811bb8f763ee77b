// CWorkspaces: how pages are saved, closed and opened again at the program's end, at a login, for another user, and
// when their files are moved.
#include "app/UrlMacros.h"
#include "app/commands/FrameCommands.h"
#include "app/settings/SysParam.h"
#include "app/settings/VersionInfo.h"
#include "frame/main/MainFrame.h"
#include "frame/main/Workspaces.h"
#include "frame/manager/PluginHost.h"
#include "pages/view/ChildViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PageView.h"
#include "platform/resources/Resources.h"
#include "services/Session.h"
#include "services/VelcMgr.h"

using namespace FrameCommand;

namespace {

constexpr UINT IDS_PAGES_KEPT = 20509;  // 上次連線結束時尚未儲存的頁面，已另存為：\n%s

}  // namespace

bool CWorkspaces::SaveModified()
{
    for (int workspace = 0; workspace <= int{LastWorkspace - FirstWorkspace}; ++workspace) {
        CvelDoc* document = m_documents.FindDocument(workspace);
        if (document && document->NeedsSaveQuestion()) {
            Switch(workspace);
            m_frame.SetForegroundWindow();
        }
        if (document && !document->SaveModified())
            return false;
    }
    return true;
}

void CWorkspaces::SaveSilently()
{
    for (int workspace = 0; workspace <= int{LastWorkspace - FirstWorkspace}; ++workspace) {
        if (CvelDoc* document = m_documents.FindDocument(workspace))
            document->AutoSaveSilently();
    }
}

std::vector<CString> CWorkspaces::SaveBeside()
{
    std::vector<CString> names;
    for (int workspace = 0; workspace <= int{LastWorkspace - FirstWorkspace}; ++workspace) {
        if (CvelDoc* document = m_documents.FindDocument(workspace))
            std::ranges::move(document->SaveBeside(), std::back_inserter(names));
    }
    StoreShownPages();
    return names;
}

void CWorkspaces::SaveLastPages()
{
    if (m_user == GetLoginUser())  // false after another user's login: the pages still belong to m_user
        StoreShownPages();
}

void CWorkspaces::StoreShownPages()
{
    if (!m_hasOfferedLastPages)
        return;
    LastPages pages = m_lastPages;
    for (int workspace = 0; workspace < QUOTE_WORKSPACES; ++workspace) {
        const CvelDoc* document = m_documents.FindDocument(workspace);
        if (document && document->GetRootWindow() && !document->IsStartPage() && !document->IsUntitled())
            pages[workspace] = {document->GetTitle(), document->GetUrlToComeBack(),
                                document->GetRootWindow()->GetPlace()};
    }
    StoreLastPages(m_frame.GetReg(), m_frame.GetSettingsSection(), m_user, pages);
}

CString CWorkspaces::NameInNotes(int workspace) const
{
    return fmt::format("{}\\{}\\{}", m_frame.GetFrameNo(), m_frame.GetSettingsSection(), workspace);
}

// Saves as new pages what was unsaved when the program died. A work-space that showed such a page shows it again.
void CWorkspaces::SaveKeptPages()
{
    std::vector<CString> names;
    for (int workspace = 0; workspace < QUOTE_WORKSPACES; ++workspace) {
        for (const Path& file : CvelDoc::SaveKeptPages(NameInNotes(workspace))) {
            names.push_back(file.stem().string());
            if (GetSysParam().UseLastPage)
                m_lastPages.try_emplace(workspace, names.back(), ComposePageUrl(UrlKind::Page, file.string()));
        }
    }
    if (!names.empty())
        GetVelcMgr().GetHost().ShowNotice(GetAppTitle(), Format(LoadString(IDS_PAGES_KEPT), Join(names, ", ")));
}

// Holds back the pages that may have ended the program the last time: if they opened by themselves, no login would
// lead to the orders any more.
void CWorkspaces::HoldBackPages()
{
    if (CPluginHost::HasEndedProgram())
        return;
    for (int workspace = 0; workspace < QUOTE_WORKSPACES; ++workspace) {
        const std::vector<CString> left = CCrashNote::GetLeft(NameInNotes(workspace));
        CPageUrl risk, last;
        if (left.empty() || !risk.Parse(ExpandUrlMacros(left.back())))
            continue;
        PageLink& page = m_lastPages[workspace];
        const bool isSame =
            last.Parse(page.url) && last.GetKind() == risk.GetKind() && EqualsNoCase(last.GetPath(), risk.GetPath());
        if (!isSame)
            page = {.url = risk.GetUrl()};
        const bool hasOwnTitle = risk.GetKind() == UrlKind::Page || risk.GetKind() == UrlKind::Module;
        page.title = hasOwnTitle ? CvelDoc::TitleOf(risk) : risk.GetPath();
        page.isHeldBack = true;
    }
}

// Opens the last pages again. A work-space that has not been shown yet opens its page when it is first shown.
void CWorkspaces::OpenLastPages()
{
    m_lastPages = LoadLastPages(m_frame.GetReg(), m_frame.GetSettingsSection());
    HoldBackPages();
    for (int workspace = 0; workspace < QUOTE_WORKSPACES; ++workspace) {
        CvelDoc* document = m_documents.FindDocument(workspace);
        const auto found = m_lastPages.find(workspace);
        if (!document || found == m_lastPages.end() || found->second.isHeldBack)
            continue;
        const auto last = m_lastPages.extract(found);
        document->SetModifiedLevel(0);
        if (const Result<> opened = document->Open(last.mapped().url, CvelDoc::Recent::Skip); !opened)
            ShowOpenError(&m_frame, last.mapped().title, opened.error());
        else if (document->GetRootWindow())
            document->GetRootWindow()->ReturnToPlace(last.mapped().place);
    }
}

void CWorkspaces::ReopenPages(Changes changes)
{
    for (int workspace = 0; workspace <= int{LastWorkspace - FirstWorkspace}; ++workspace) {
        CvelDoc* document = m_documents.FindDocument(workspace);
        if (!document || !document->IsPageDocument() || document->IsUntitled()
            || (changes == Changes::Keep && document->GetModifiedLevel() >= Modified::Settings))
            continue;
        if (const Result<> opened = document->Reload(document->GetPageUrl().WithoutSymbol()); !opened)
            ShowOpenError(&m_frame, document->GetTitle(), opened.error());
    }
}

void CWorkspaces::OnPagesMoved(const Path& from, const Path& to)
{
    for (int workspace = 0; workspace <= int{LastWorkspace - FirstWorkspace}; ++workspace) {
        if (CvelDoc* document = m_documents.FindDocument(workspace))
            document->OnPagesMoved(from, to);
    }
    for (auto& [workspace, page] : m_lastPages) {
        CPageUrl url;
        if (!url.Parse(page.url) || !url.FollowMove(from, to))
            continue;
        page.url = url.GetUrl();
        page.title = Path(url.GetPath().c_str()).stem().string();
        m_frame.GetBars().GetStatusBar().SetTabText(workspace, page.title);
    }
}

void CWorkspaces::CloseAll()
{
    m_documents.CloseAllDocuments();
}

// Closes all pages: if they stayed open, one user's work would be saved in the folder of the next.
void CWorkspaces::GiveUpPages()
{
    if (!std::exchange(m_hasOfferedLastPages, false))
        return;
    CloseAll();
    m_lastPages.clear();
    Switch(m_lastQuotes);
    m_documents.ActivateWorkspace(m_current);
}
