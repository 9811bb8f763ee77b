#include "frame/main/PageCommands.h"

#include "app/UserValues.h"
#include "app/commands/FrameCommands.h"
#include "frame/main/MainFrame.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "pages/dialogs/PageDialogs.h"
#include "pages/view/VelDoc.h"
#include "platform/frames/View.h"

using namespace FrameCommand;

namespace {

constexpr UINT IDS_LINK_NOT_SAVED = 35044;  // 儲存連結檔案失敗\n\n檔案名稱:[%s]\n\n詳細資料:%s
constexpr UINT IDS_SAVE_FIRST = 43510;      // 未存檔的空白頁面無法設為我的最愛,是否選擇存檔?
constexpr int firstUnrecordedModule = 8, lastUnrecordedModule = 16;

CMainFrame* FrameOf(const CvelDoc& document)
{
    return document.GetFirstView() ? document.GetFirstView()->FindAncestor<CMainFrame>() : nullptr;
}

CPageUrl UrlToComeBackTo(const CvelDoc& document)
{
    CPageUrl url;
    url.Parse(document.GetUrlToComeBack());
    return url;
}

}  // namespace

const MessageMap CPageCommands::s_messages{
    &CCmdTarget::s_messages,
    {
        {Command{NewPage}, &CPageCommands::OnNewPage},
        {Command{OpenPage}, &CPageCommands::OnOpenPage},
        {Command{FirstRecentPage, LastRecentPage}, &CPageCommands::OnRecentPage},
        {UpdateCommand{FirstRecentPage, LastRecentPage}, &CPageCommands::OnUpdateRecentPage},
        {Command{AddFavorite}, &CPageCommands::OnAddFavorite},
        {UpdateCommand{AddFavorite}, &CPageCommands::OnUpdateAddFavorite},
        {Command{ShowFavorites}, &CPageCommands::OnShowFavorites},
        {UpdateCommand{ShowFavorites}, &CPageCommands::OnUpdateShowFavorites},
        {Command{FrameCommand::EditFavorites}, &CPageCommands::OnDialog},
        {Command{FrameCommand::EditCommonPages}, &CPageCommands::OnDialog},
        {Command{PageNumbers}, &CPageCommands::OnDialog},
        {Command{PageNumberList}, &CPageCommands::OnDialog},
    }};

CPageCommands::CPageCommands(CMainFrame& frame)
    : m_frame(frame)
{
    PageServices& services = GetPageServices();
    services.askPageSavePath = [](CWnd& owner, cstr currentPath) { return AskPageSavePath(&owner, currentPath); };
    services.askLayoutSavePath = [](CWnd& owner) { return AskLayoutSavePath(&owner); };
    services.askPageToInsert = [](CWnd& owner) {
        const std::optional<Path> file = AskPageToOpen(&owner);
        return file ? std::optional<CString>(file->string()) : std::nullopt;
    };
    services.onPageVisited = OnPageVisited;
    services.onPageSaved = OnPageSaved;
    services.onPagesMoved = [](const Path& from, const Path& to) {
        for (CMainFrame* open : CMainFrame::GetAllFrames()) {
            open->GetPageCommands().m_recent.Rename(from, to);
            open->GetWorkspaces().OnPagesMoved(from, to);
            open->GetBookmarkBar().Rebuild();
        }
    };
}

void CPageCommands::FillRecentPages(CMenu& menu) const
{
    if (m_recent.GetLinks().empty())
        return;
    const int position = menu.FindPosition(FirstRecentPage);
    menu.DeleteMenu(FirstRecentPage);
    for (UINT index = 0; const Path& link : m_recent.GetLinks()) {
        menu.InsertMenu(position + index, MF_BYPOSITION, FirstRecentPage + index,
                        fmt::format("&{} {}", index + 1, EscapeMnemonics(link.stem().string())));
        ++index;
    }
}

CvelDoc* CPageCommands::GetSavedPage(UINT questionId)
{
    CvelDoc* document = GetActiveDocument();
    if (!document || (document->IsUntitled() && ShowMessageBoxById(&m_frame, questionId, MB_YESNOCANCEL) != IDYES))
        return nullptr;
    const bool isUnsaved = document->IsUntitled() || (document->CanSave() && document->GetModifiedLevel() > 0);
    return !isUnsaved || document->DoFileSave() ? document : nullptr;
}

void CPageCommands::OnNewPage()
{
    std::optional<CLayout> layout;
    if (CSingleDBChecker guard; guard.Check(&m_frame))
        layout = AskLayout(&m_frame);
    if (layout)
        m_frame.GetWorkspaces().NewPage(*layout);
}

void CPageCommands::OnOpenPage()
{
    std::optional<Path> file;
    if (CSingleDBChecker guard; guard.Check(&m_frame))
        file = AskPageToOpen(&m_frame);
    if (file)
        m_frame.ExecuteCommandString(file->string(), 0);
}

void CPageCommands::OnRecentPage(UINT command)
{
    if (command - FirstRecentPage >= m_recent.GetLinks().size())
        return;
    const Path link = m_recent.GetLinks()[command - FirstRecentPage];
    if (!m_frame.ExecuteCommandString(link.string(), 0))
        m_recent.Remove(link);
}

void CPageCommands::OnUpdateRecentPage(CCmdUI* item)
{
    item->Enable(GetAppInitFlag() && item->m_nID - FirstRecentPage < m_recent.GetLinks().size());
}

void CPageCommands::OnAddFavorite()
{
    const CvelDoc* document = GetSavedPage(IDS_SAVE_FIRST);
    if (!document)
        return;
    const CPageUrl url = document->GetUrlForLink();
    CSingleDBChecker guard;
    const std::optional<Path> link =
        guard.Check(&m_frame) ? AskFavoritePath(&m_frame, document->GetTitle()) : std::nullopt;
    if (const Result<> saved = link ? SaveLinkFile(*link, url) : Result<>(); !saved)
        ShowMessageBox(&m_frame, Format(LoadString(IDS_LINK_NOT_SAVED), link->string(), ReasonOf(saved.error())));
}

void CPageCommands::OnUpdateAddFavorite(CCmdUI* item)
{
    item->Enable(GetActiveDocument() && !GetActiveDocument()->IsStartPage());
}

void CPageCommands::OnShowFavorites()
{
    m_frame.ExecuteCommandString(MakeMapUrl(MapId::Favorites), 0);
}

void CPageCommands::OnUpdateShowFavorites(CCmdUI* item)
{
    item->Enable(m_frame.GetCommandStrings().CanExecute(MakeMapUrl(MapId::Favorites)));
}

void CPageCommands::OnDialog(UINT command)
{
    CSingleDBChecker guard;
    if (!guard.Check(&m_frame))
        return;
    switch (command) {
    case FrameCommand::EditFavorites: return ::EditFavorites(&m_frame);
    case FrameCommand::EditCommonPages: return ::EditCommonPages(&m_frame);
    case PageNumbers: return EditPageNumbers(&m_frame);
    default: return ShowPageNumberList(&m_frame);
    }
}

void CPageCommands::OnPageVisited(CvelDoc& document)
{
    const int module = document.GetPageUrl().GetModuleType().value_or(-1);
    if (document.IsUntitled() || document.IsStartPage()
        || (module >= firstUnrecordedModule && module <= lastUnrecordedModule))
        return;
    if (CMainFrame* frame = FrameOf(document))
        frame->GetPageCommands().m_recent.Add(UrlToComeBackTo(document), document.GetTitle());
}

// OnPageSaved also saves which pane and which symbols the page shows, so that these still fit the page's file after a
// crash.
void CPageCommands::OnPageSaved(CvelDoc& document)
{
    if (CMainFrame* frame = FrameOf(document)) {
        frame->GetWorkspaces().SaveLastPages();
        frame->GetPageCommands().m_recent.Update(UrlToComeBackTo(document), document.GetTitle());
    }
    // Other frames may show the same page. They load its new panes as soon as no question or menu is open there.
    for (CMainFrame* frame : CMainFrame::GetAllFrames()) {
        const CvelDoc* copy = frame->GetWorkspaces().GetActiveDoc();
        if (copy && copy->HasNewerPanes())
            frame->GetPageGate().TakeTurn([frame] {
                if (CvelDoc* open = frame->GetWorkspaces().GetActiveDoc())
                    open->TakeOverPanes();
            });
    }
}

CvelDoc* CPageCommands::GetActiveDocument() const
{
    return m_frame.GetWorkspaces().GetActiveDoc();
}
