#include "frame/main/ReportWorkspace.h"

#include "app/UrlMacros.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/PaneCommands.h"
#include "frame/main/MainFrame.h"
#include "market/symbolbox/SymbolEditComboBox.h"
#include "modules/login/LoginInfo.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneFrame.h"
#include "platform/resources/Resources.h"
#include "services/Session.h"
#include "ui/style/FontSize.h"

using namespace FrameCommand;

namespace {

constexpr int firstKind = 8;  // the first report is "module://8"; the others follow in the order of their commands
constexpr std::string_view addressOfKind = "module://";

// Returns the command that opens a report of this kind; 0 for an unknown kind.
UINT CommandOfKind(int kind)
{
    return kind >= firstKind && kind <= firstKind + int{LastReport - FirstReport} ? FirstReport + kind - firstKind : 0;
}

int KindOf(cstr url)
{
    return url.starts_with(addressOfKind) ? ToInt(url.substr(addressOfKind.size())) : 0;
}

// Returns the map in the menu configuration that lists the user's reports. Users who need no password for their
// customers have another one.
int MapOfUser()
{
    return VELSGetUserExtraValue("ChangePwd") == "0" ? MapId::ReportsWithoutPassword : MapId::Reports;
}

CString AddressOf(UINT report)
{
    return fmt::format("{}{}", addressOfKind, report - FirstReport + firstKind);
}

bool IsOffered(UINT report)
{
    return !CReportWorkspace::GetPageOf(AddressOf(report)).empty();
}

// Returns the commands of the reports that the user may open, in the order of the configuration. The list ends before
// the first report that this version does not know.
std::vector<UINT> ReportsOfUser()
{
    std::vector<UINT> commands;
    for (const int kind : GetMenuConfig().CollectReportIds(MapOfUser())) {
        if (CommandOfKind(kind) == 0)
            break;
        if (IsOffered(CommandOfKind(kind)))
            commands.push_back(CommandOfKind(kind));
    }
    return commands;
}

}  // namespace

const MessageMap CReportWorkspace::s_messages{
    &CCmdTarget::s_messages,
    {
        {Command{ShowReports}, &CReportWorkspace::OnShow},
        {Command{FirstReport, LastReport}, &CReportWorkspace::OnReport},
        {UpdateCommand{FirstReport, LastReport}, &CReportWorkspace::OnUpdateReport},
        {Command{ReportsInBlack, ReportsInWhite}, &CReportWorkspace::OnColors},
        {UpdateCommand{ReportsInBlack, ReportsInWhite}, &CReportWorkspace::OnUpdateColors},
        {Command{NextReport}, &CReportWorkspace::OnNextReport},
        {Command{NextReportTab}, &CReportWorkspace::OnNextTab},
        {Command{ReportSymbolTrend}, &CReportWorkspace::OnSymbolTrend},
        // Here the keys + and -, elsewhere for the next and the previous symbol, show the next report and the next tab.
        {Command{PaneCommand::NextSymbol}, &CReportWorkspace::OnNextReport},
        {Command{PaneCommand::PreviousSymbol}, &CReportWorkspace::OnNextTab},
        {UpdateCommand{PaneCommand::PreviousSymbol, PaneCommand::NextSymbol}, &CReportWorkspace::OnUpdateKey},
    }};

void CReportWorkspace::LoadState()
{
    m_isWhite = m_frame.GetReg().Load(m_frame.GetSettingsSection(), "MatchColorSet", 0) != 0;
}

void CReportWorkspace::SaveState() const
{
    m_frame.GetReg().Save(m_frame.GetSettingsSection(), "MatchColorSet", m_isWhite ? 1 : 0);
}

void CReportWorkspace::FillBar()
{
    std::vector<UINT> commands{ReportsPopup};
    std::ranges::copy(ReportsOfUser(), std::back_inserter(commands));
    commands.insert(commands.end(),
                    {ReportColorsPopup, 0, NextReport, NextReportTab, ReportSymbolTrend, 0, CFontSize::ID_FONT_LARGER,
                     CFontSize::ID_FONT_SMALLER, CFontSize::ID_FONT_DEFAULT, FrameCommand::SymbolGroup});
    CVELToolBar& bar = m_frame.GetBars().GetReportBar();
    bar.SetCommands(commands, CVELToolBar::TextOption::None);
    for (const UINT id : {SearchSymbol, ShowSymbolTrend, ShowSymbolTechnical})
        bar.GetControls()->Remove(bar.GetControls()->FindControl(id));
    for (const UINT id : {SymbolBox, ShowSymbol})
        bar.GetControls()->FindControl(id)->SetFlags(xtpFlagRightAlign);
}

CMenu CReportWorkspace::MakeMenu()
{
    CMenu menu;
    for (const CNode& heading : GetMenuConfig().GetMap(MapOfUser()).value_or(CVELMap{}).nodes) {
        CMenu reports;
        for (const CNode& node :
             GetMenuConfig().GetMap(ParseMapUrl(heading.url).value_or(-1)).value_or(CVELMap{}).nodes) {
            if (const UINT command = CommandOfKind(KindOf(node.url)); command && IsOffered(command))
                reports.AppendMenu(MF_STRING, command, EscapeMnemonics(node.name));
        }
        menu.AppendPopup(EscapeMnemonics(heading.name), std::move(reports));
    }
    return menu;
}

void CReportWorkspace::OnShown(bool isShown)
{
    m_isShown = isShown;
    m_frame.OverrideColorStyle(GetShownStyle());
}

CString CReportWorkspace::GetPageOf(cstr url)
{
    const int kind = KindOf(url);
    for (const pugi::xml_node report : GetMenuConfig().GetSection("Reports").children("Report")) {
        const bool hasItsWindows = !report.attribute("ForCustomers").as_bool() || IsTradeLoginEdition();
        if (kind != 0 && kind == report.attribute("Kind").as_int() && hasItsWindows && IsOrderRouterAvailable())
            return ExpandUrlMacros(report.attribute("Url").value());
    }
    return {};
}

CString CReportWorkspace::GetFirstReport()
{
    const std::vector<UINT> reports = ReportsOfUser();
    return reports.empty() ? CString() : AddressOf(reports.front());
}

bool CReportWorkspace::OpenByNumber(int typed)
{
    // the user can type 98 for report 981, and 89 for report 891
    const int number = typed == 98 ? 981 : typed == 89 ? 891 : typed;
    const auto isNumbered = [&](UINT report) { return LoadString(report).Contains(fmt::format("({})", number)); };
    const std::vector<UINT> reports = IsOrderRouterAvailable() ? ReportsOfUser() : std::vector<UINT>();
    const auto report = std::ranges::find_if(reports, isNumbered);
    return report != reports.end() && m_frame.PostMessage(WM_COMMAND, *report);
}

void CReportWorkspace::OnShow()
{
    m_frame.GetWorkspaces().Switch(WORKSPACE);
}

void CReportWorkspace::OnReport(UINT command)
{
    if (m_frame.ExecuteCommandString(AddressOf(command), 0))
        m_lastReport = command;
}

void CReportWorkspace::OnUpdateReport(CCmdUI* item)
{
    item->Enable(IsOrderRouterAvailable());
}

void CReportWorkspace::OnColors(UINT command)
{
    m_isWhite = command == ReportsInWhite;
    if (m_isShown)
        m_frame.OverrideColorStyle(GetShownStyle());
}

void CReportWorkspace::OnUpdateColors(CCmdUI* item)
{
    item->SetRadio((item->m_nID == ReportsInWhite) == m_isWhite);
}

void CReportWorkspace::OnNextReport()
{
    const std::vector<UINT> reports = ReportsOfUser();
    const auto last = std::ranges::find(reports, m_lastReport);
    if (!reports.empty())
        OnReport(last == reports.end() ? reports[reports.size() > 1]
                                       : reports[(last - reports.begin() + 1) % reports.size()]);
}

// Shows the next tab in every pane, since the one with the tabs for orders and fills may not be active.
void CReportWorkspace::OnNextTab()
{
    const CvelDoc* document = m_frame.GetWorkspaces().GetActiveDoc();
    const auto* page = document ? dynamic_cast<CPageViewWnd*>(document->GetRootWindow()) : nullptr;
    for (int index = 0; page && index < page->GetPaneFrameCount(); ++index)
        page->GetPaneFrameAt(index)->SendMessage(WM_COMMAND, PaneCommand::RotateNext);
}

void CReportWorkspace::OnUpdateKey(CCmdUI* item)
{
    item->Enable(m_isShown);
}

void CReportWorkspace::OnSymbolTrend()
{
    const CString shown = m_frame.GetWorkspaces().GetCurrentSymbol();
    m_frame.OpenSymbolPage(shown.empty() ? m_frame.GetSymbolEntry().GetText() : shown, SymbolPage::Trend);
}

std::optional<int> CReportWorkspace::GetShownStyle() const
{
    if (!m_isShown)
        return std::nullopt;
    return m_isWhite ? CColorSet::STYLE_WHITE : CColorSet::STYLE_BLACK;
}
