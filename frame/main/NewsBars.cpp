#include "frame/main/NewsBars.h"

#include "app/commands/FrameCommands.h"
#include "frame/main/MainFrame.h"
#include "frame/main/VelNewsBar.h"
#include "modules/common/SingleDBChecker.h"
#include "news/bar/NewsBarWnd.h"
#include "news/reports/MatchReportBarWnd.h"
#include "services/Session.h"
#include "web/NewsEmbed.h"

using FrameCommand::FinanceToday, FrameCommand::ReportBarSettings, FrameCommand::ToggleReportBar;

namespace {

constexpr UINT ToggleNewsBar = 6253, NewsBarSettings = 6254;

}  // namespace

const MessageMap CNewsBars::s_messages{&CCmdTarget::s_messages,
                                       {
                                           {Command{ToggleNewsBar}, &CNewsBars::OnToggleNewsBar},
                                           {UpdateCommand{ToggleNewsBar}, &CNewsBars::OnUpdateToggleNewsBar},
                                           {Command{NewsBarSettings}, &CNewsBars::OnNewsBarSettings},
                                           {Command{ToggleReportBar}, &CNewsBars::OnToggleReportBar},
                                           {UpdateCommand{ToggleReportBar}, &CNewsBars::OnUpdateToggleReportBar},
                                           {Command{ReportBarSettings}, &CNewsBars::OnReportBarSettings},
                                           {Command{FinanceToday}, &CNewsBars::OnFinanceToday},
                                           {UpdateCommand{FinanceToday}, &CNewsBars::OnUpdateFinanceToday},
                                       }};

CNewsBars::CNewsBars(CMainFrame& frame)
    : m_frame(frame)
    , m_text(std::make_unique<CVelNewsBar>())
    , m_headlines(std::make_unique<CNewsBarWnd>())
    , m_reports(std::make_unique<CMatchReportBarWnd>())
{
}

CNewsBars::~CNewsBars() = default;

bool CNewsBars::Create()
{
    return m_text->Create(&m_frame) && m_headlines->Create(m_frame) && m_reports->Create(m_frame);
}

void CNewsBars::LoadState()
{
    const CRegConfig& reg = m_frame.GetReg();
    cstr section = m_frame.GetSettingsSection();
    CNewsBarModeData news;
    news.LoadFromRegistry(reg, section);
    m_headlines->SetModeData(news);
    m_headlines->SetWanted(reg.Load(section, "ShowBottomNewsBar", 0));

    m_wantsReports = reg.Load(section, "ShowMatchReporBar", 0);
    LoadReportBar();
}

void CNewsBars::LoadReportBar()
{
    m_accountsFile = GetPathOfCustomers("MatchReport") / fmt::format("Accounts{}.xml", m_frame.GetFrameNo() - 1);
    CMatchReportBarData reports;
    reports.Load(m_frame.GetReg(), m_frame.GetSettingsSection(), m_accountsFile);
    m_reports->ApplySettings(reports);
    UpdateReportBar();
}

void CNewsBars::SaveState() const
{
    const CRegConfig& reg = m_frame.GetReg();
    cstr section = m_frame.GetSettingsSection();
    m_headlines->GetModeData().SaveToRegistry(reg, section);
    reg.Save(section, "ShowBottomNewsBar", m_headlines->IsWanted());
    reg.Save(section, "ShowMatchReporBar", m_wantsReports);
}

void CNewsBars::UpdateReportBar()
{
    m_reports->SetVisible(m_wantsReports && HasMatchReports());
}

void CNewsBars::ShowText(NewsItemPtr item)
{
    m_text->SetNewsItem(std::move(item));
}

bool CNewsBars::HideText()
{
    return m_text->ShowWindow(SW_HIDE);
}

void CNewsBars::OnToggleNewsBar()
{
    m_headlines->SetWanted(!m_headlines->IsWanted());
}

void CNewsBars::OnUpdateToggleNewsBar(CCmdUI* item)
{
    item->SetCheck(m_headlines->IsWanted());
}

void CNewsBars::OnNewsBarSettings()
{
    CSingleDBChecker guard;
    if (const auto edited =
            guard.Check(&m_frame) ? EditNewsBarSettings(&m_frame, m_headlines->GetModeData()) : std::nullopt)
        m_headlines->SetModeData(*edited);
}

void CNewsBars::OnToggleReportBar()
{
    m_wantsReports = !m_wantsReports;
    UpdateReportBar();
}

void CNewsBars::OnUpdateToggleReportBar(CCmdUI* item)
{
    item->Enable(HasMatchReports());
    item->SetCheck(m_reports->IsVisible());
}

void CNewsBars::OnReportBarSettings()
{
    CSingleDBChecker guard;
    const std::optional<CMatchReportBarData> edited =
        guard.Check(&m_frame) ? EditMatchReportBarSettings(&m_frame, m_reports->GetSettings()) : std::nullopt;
    if (!edited)
        return;
    m_reports->ApplySettings(*edited);
    edited->Save(m_frame.GetReg(), m_frame.GetSettingsSection(), m_accountsFile);
}

// Opens the financial news. Posted, since the menu that sent the command may be closed before the page's token arrives.
void CNewsBars::OnFinanceToday()
{
    PostCall(OpenEmbeddedNews);
}

void CNewsBars::OnUpdateFinanceToday(CCmdUI* item)
{
    item->Enable(HasEmbeddedNews());
}
