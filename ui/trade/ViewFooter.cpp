/*
 * Reserves a strip at the lower edge of a view for a web page or HTML text and gives the rest to
 * the view's own controls. LoadFooter sets the height from which RecalcLayout calculates both
 * areas, but moves nothing itself, so a layout has to follow it.
 */
#include "ui/trade/ViewFooter.h"

#include "modules/trade/logic/DealMgr.h"
#include "ui/html/HtmlMessageWnd.h"

namespace {

constexpr UINT ID_FOOTER = 6932;

}  // namespace

const MessageMap CViewStrategyBaseFooter::s_messages{&CViewBase::s_messages,
                                                     {
                                                         {WM_SIZE, &CViewStrategyBaseFooter::OnSize},
                                                     }};

CViewStrategyBaseFooter::CViewStrategyBaseFooter(UINT templateId)
    : CViewBase(templateId)
{
}

// Defined here because unique_ptr needs the complete CHtmlMessageWnd to delete it.
CViewStrategyBaseFooter::~CViewStrategyBaseFooter() = default;

void CViewStrategyBaseFooter::LoadFooter(int offset)
{
    // The test for 0 comes before the offset is added, so an offset cannot give a footer to a view
    // that has none.
    const auto footer = GetFooterID() != 0 ? DealMgr()->GetFooter({}, GetFooterID() + offset) : std::nullopt;
    const bool hasFooter = footer && (!footer->url.empty() || !footer->html.empty()) && footer->height > 0;
    m_footerHeight = hasFooter ? footer->height : 0;
    if (m_footer)
        m_footer->ShowWindow(hasFooter ? SW_SHOWNA : SW_HIDE);
    if (!hasFooter)
        return;
    if (!m_footer) {
        m_footer = std::make_unique<CHtmlMessageWnd>();
        m_footer->Create(WS_CHILD | WS_VISIBLE, {}, this, ID_FOOTER);
        m_footer->SetScroll(false);
    }
    if (footer->url.empty())
        m_footer->SetHtmlText(footer->html);
    else
        m_footer->SetHtmlUrl(footer->url);
}

CRect CViewStrategyBaseFooter::GetAreaAboveFooter() const
{
    CRect area = GetClientRect();
    // A footer of 80 in a client area of 50 gives 0, not -30.
    area.bottom = std::max(area.bottom - m_footerHeight, 0);
    return area;
}

void CViewStrategyBaseFooter::RecalcLayout()
{
    const CRect area = GetAreaAboveFooter();
    if (m_footer)
        m_footer->MoveWindow({0, area.bottom, area.right, GetClientRect().bottom});
    // WM_SIZE can arrive while the window is still being created, before OnInitialUpdate has
    // prepared the controls.
    if (IsInitialized())
        LayOutAboveFooter(area);
}

BOOL CViewStrategyBaseFooter::OnInitDialog()
{
    LoadFooter();
    RecalcLayout();
    return CViewBase::OnInitDialog();
}

void CViewStrategyBaseFooter::OnSize(UINT type, int cx, int cy)
{
    CViewBase::OnSize(type, cx, cy);
    RecalcLayout();
}
