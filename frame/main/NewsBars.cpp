#include "frame/main/NewsBars.h"

#include "frame/main/MainFrame.h"
#include "frame/main/VelNewsBar.h"
#include "modules/common/SingleDBChecker.h"
#include "news/bar/NewsBarWnd.h"

namespace {

constexpr UINT ToggleNewsBar = 6253, NewsBarSettings = 6254;

}  // namespace

const MessageMap CNewsBars::s_messages{&CCmdTarget::s_messages,
                                       {
                                           {Command{ToggleNewsBar}, &CNewsBars::OnToggleNewsBar},
                                           {UpdateCommand{ToggleNewsBar}, &CNewsBars::OnUpdateToggleNewsBar},
                                           {Command{NewsBarSettings}, &CNewsBars::OnNewsBarSettings},
                                       }};

CNewsBars::CNewsBars(CMainFrame& frame)
    : m_frame(frame)
    , m_text(std::make_unique<CVelNewsBar>())
    , m_headlines(std::make_unique<CNewsBarWnd>())
{
}

CNewsBars::~CNewsBars() = default;

bool CNewsBars::Create()
{
    return m_text->Create(&m_frame) && m_headlines->Create(m_frame);
}

void CNewsBars::LoadState()
{
    const CRegConfig& reg = m_frame.GetReg();
    cstr section = m_frame.GetSettingsSection();
    CNewsBarModeData news;
    news.LoadFromRegistry(reg, section);
    m_headlines->SetModeData(news);
    m_headlines->SetVisible(reg.Load(section, "ShowBottomNewsBar", 0));
}

void CNewsBars::SaveState() const
{
    const CRegConfig& reg = m_frame.GetReg();
    cstr section = m_frame.GetSettingsSection();
    m_headlines->GetModeData().SaveToRegistry(reg, section);
    reg.Save(section, "ShowBottomNewsBar", m_headlines->IsVisible());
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
    m_headlines->SetVisible(!m_headlines->IsVisible());
}

void CNewsBars::OnUpdateToggleNewsBar(CCmdUI* item)
{
    item->SetCheck(m_headlines->IsVisible());
}

void CNewsBars::OnNewsBarSettings()
{
    CSingleDBChecker guard;
    if (const auto edited = guard.Check(&m_frame) ? EditNewsBarSettings(&m_frame, m_headlines->GetModeData()) : std::nullopt)
        m_headlines->SetModeData(*edited);
}
