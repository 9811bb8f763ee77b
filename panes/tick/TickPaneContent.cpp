// CTickPaneWnd: which kinds it offers, and where their views lie.
#include "panes/tick/TickPaneWnd.h"

#include "app/MainFrameInterface.h"
#include "panes/tick/TickRegions.h"
#include "panes/tick/TickTitleWnd.h"
#include "platform/drawing/DC.h"
#include "ui/style/ColorSet.h"

namespace {

// Stays null until SetKindSource is called, and KindsOf then uses the default order. It is one
// pointer for all panes, not one for each.
CTickPaneWnd::KindSource kindSource = nullptr;

bool Holds(const std::vector<int>& kinds, int kind)
{
    return std::ranges::count(kinds, kind) > 0;
}

// Takes the kinds for the symbol's type and subtype, then removes those whose view refuses this
// particular symbol. The order of the source is kept, and the tabs follow it.
std::vector<int> KindsOf(const CStockAttr& symbol)
{
    std::vector<int> kinds =
        kindSource ? kindSource(symbol.GetSymbolType(), symbol.GetSubType()) : GetTickKindsInDefaultOrder();
    std::erase_if(kinds, [&](int kind) { return !DoesTickViewSupport(kind, symbol); });
    return kinds;
}

// Moves and shows a window, or hides it if either side of the rectangle is below minimumHeight,
// which therefore limits the width too. A hidden window keeps its old rectangle. With a minimum of
// 1, only a rectangle without area hides the window.
void Place(CWnd* window, const CRect& rect, int minimumHeight)
{
    if (!window)
        return;
    const bool fits = rect.Height() >= minimumHeight && rect.Width() >= minimumHeight;
    if (fits)
        window->MoveWindow(rect);
    // SW_SHOWNA shows the window without activating it, so a new layout does not take the
    // activation from another window.
    window->ShowWindow(fits ? SW_SHOWNA : SW_HIDE);
}

}  // namespace

void CTickPaneWnd::SetKindSource(KindSource source)
{
    kindSource = source;
}

// Makes a tab for each kind that the user has chosen, even if the symbol has no such content, or else for each kind
// that suits the symbol. m_subchart keeps a kind that has no tab now, so that the next symbol can show it again.
void CTickPaneWnd::ChooseKinds()
{
    const CTickModeData& settings = GetTickSettings();
    // Without a symbol there is nothing to filter by, so the whole default order counts as
    // supported.
    m_supportedKinds = m_symbol ? KindsOf(*m_symbol) : GetTickKindsInDefaultOrder();

    const std::vector<int> fixed = GetFixedKinds(settings.GetEffectiveLayout());
    // Keeps the wanted order but drops kinds without a built view, kinds that already have a fixed
    // region, and repeats. A kind has a single view, so it cannot lie in a fixed region and under
    // a tab at once.
    const auto tabsOf = [&](const std::vector<int>& wanted) {
        std::vector<int> tabs;
        for (const int kind : wanted) {
            if (IsTickKindBuilt(kind) && !Holds(fixed, kind) && !Holds(tabs, kind))
                tabs.push_back(kind);
        }
        return tabs;
    };
    const std::vector<int> own = tabsOf(settings.GetActiveRotatePaneIDs());
    // The test is on the filtered list, so a user's list that holds nothing but fixed or unbuilt
    // kinds also falls back to the supported ones.
    m_tabs.RebuildTabs(own.empty() ? tabsOf(m_supportedKinds) : own);
    m_tabs.SelectKind(settings.m_subchart);

    // Hides what neither the tabs nor the layout want any more; views that are missing are added
    // later by ShowViews. The loop walks a copy because HideView erases from m_shownViews.
    for (CTickChildWnd* view : std::vector(m_shownViews)) {
        if (view->GetKind() != GetShownKind() && !Holds(fixed, view->GetKind()))
            HideView(view->GetKind());
    }
}

void CTickPaneWnd::ShowContentKind(int kind)
{
    if (kind == GetShownKind() || !IsKindOffered(kind))
        return;
    // Both members are set before ChooseKinds, which selects the tab from m_subchart.
    // m_clickedKind makes the new view the focused one, so keys and the wheel go to it.
    GetTickSettings().m_subchart = m_clickedKind = kind;
    ChooseKinds();
    ShowViews();
    MarkPageModified(Modified::View);
}

// Returns null for a kind that is not shown now, even if m_views still keeps its view.
CTickChildWnd* CTickPaneWnd::GetShownView(int kind) const
{
    const auto found = std::ranges::find(m_shownViews, kind, &CTickChildWnd::GetKind);
    return found == m_shownViews.end() ? nullptr : *found;
}

// Prefers the tool view of the view that was clicked last, then takes the first one in the order
// in which the views were shown. Null if no shown view has one.
CToolPaneBase* CTickPaneWnd::GetToolChild() const
{
    CTickChildWnd* clicked = GetShownView(m_clickedKind);
    if (CToolPaneBase* chart = clicked ? clicked->GetToolView() : nullptr)
        return chart;
    const auto found = std::ranges::find_if(m_shownViews, &CTickChildWnd::GetToolView);
    return found == m_shownViews.end() ? nullptr : (*found)->GetToolView();
}

// May be called again at any time, since ShowView skips what is shown already. The layout comes
// last because it asks the shown views for their heights.
void CTickPaneWnd::ShowViews()
{
    for (const int kind : GetFixedKinds(GetTickSettings().GetEffectiveLayout()))
        ShowView(kind);
    ShowView(GetShownKind());
    LayoutRegions();
}

void CTickPaneWnd::HideViews()
{
    // Ends because HideView erases the entry it was given.
    while (!m_shownViews.empty())
        HideView(m_shownViews.back()->GetKind());
}

// Makes the view and its window on first use and keeps them in m_views, so a tab that comes back
// uses the same objects. The view gets its place and becomes visible only in LayoutRegions.
void CTickPaneWnd::ShowView(int kind)
{
    if (!IsTickKindBuilt(kind) || GetShownView(kind))
        return;
    std::unique_ptr<CTickChildWnd>& view = m_views[kind];
    if (!view)
        view = MakeTickView(kind);
    // If the window cannot be created, the view stays out of m_shownViews, and the next call tries
    // again.
    if (!view->GetSafeHwnd() && !view->CreateChild(this, kind))
        return;
    m_shownViews.push_back(view.get());
    view->OnShowContent(true);
}

// The kind must be shown, because the result of GetShownView is used without a test. The view
// itself stays in m_views.
void CTickPaneWnd::HideView(int kind)
{
    CTickChildWnd* view = GetShownView(kind);
    std::erase(m_shownViews, view);
    view->ReleaseTool();
    view->ShowWindow(SW_HIDE);
    view->OnShowContent(false);
}

void CTickPaneWnd::LayoutRegions()
{
    if (!IsReady() || GetClientRect().IsRectEmpty())
        return;
    const CTickModeData& settings = GetTickSettings();
    CRect area = GetClientRect();
    area.top = m_title->GetNeededHeight();
    Place(m_title.get(), {0, 0, area.right, area.top}, 1);

    // The returned function holds the view that is shown at this moment, and wishes for a height
    // of 0 if there is none.
    const auto wishOf = [this](int kind) {
        return [view = GetShownView(kind)](CSize room) { return view ? view->GetNeededHeight(room) : 0; };
    };
    const IMainFrame* mainFrame = GetMainFrame(this);
    const bool showsTabs = settings.m_showTab && m_tabs.IsNeeded() && !(mainFrame && mainFrame->IsPlainFullScreen());
    const TickRegions regions = LayOutTickRegions(area, settings.GetEffectiveLayout(),
                                                  {showsTabs ? std::optional(settings.m_tabAlignType) : std::nullopt,
                                                   wishOf(TickKind::Quote), wishOf(GetShownKind())});

    // A view with less room than two lines of text is hidden instead of squeezed.
    const int twoLines = 2 * settings.GetFont(FontKind::Text).GetHeight();
    for (CTickChildWnd* view : std::vector(m_shownViews)) {
        const int kind = view->GetKind();
        // The tabbed kind is tested first, because Chart or Quote can be under a tab too when the
        // layout gives them no fixed region.
        Place(view,
              kind == GetShownKind()    ? regions.tabbed
              : kind == TickKind::Chart ? regions.chart
                                        : regions.quote,
              twoLines);
    }
    Place(&m_tabs, regions.tabs, 1);

    m_dividers.clear();
    // Draws one-pixel lines to the right of and below each fixed region. A chart at (0, 30, 600,
    // 529) gets a vertical line from x 600 to 601 and a horizontal one from y 529 to 530.
    for (const CRect& region : {regions.chart, regions.quote}) {
        if (!region.IsRectEmpty()) {
            m_dividers.emplace_back(region.right, region.top, region.right + 1, region.bottom + 1);
            m_dividers.emplace_back(region.left, region.bottom, region.right, region.bottom + 1);
        }
    }
    Invalidate();
}

void CTickPaneWnd::PaintBackground(CDC* dc)
{
    dc->FillSolidRect(GetClientRect(), GetColorSet().GetColor(Color::BG));
    for (const CRect& divider : m_dividers)
        dc->FillSolidRect(divider, GetColorSet().GetColor(Color::InactiveBorder));
}

void CTickPaneWnd::OnFontChanged()
{
    m_title->Reload();
    for (CTickChildWnd* view : std::vector(m_shownViews))
        view->OnFontChanged();
    // Comes after the title and the views have taken the new font, since their needed heights
    // depend on it.
    LayoutRegions();
}

void CTickPaneWnd::OnColorSetChanged()
{
    Invalidate();
    m_title->Invalidate();
    for (CTickChildWnd* view : std::vector(m_shownViews))
        view->OnColorSetChanged();
}

// Passes the trade on to the other shown views. The sender is left out, as it has the cursor
// already.
void CTickPaneWnd::BroadcastCursorTick(int trade, const CTickChildWnd& sender)
{
    for (CTickChildWnd* view : std::vector(m_shownViews)) {
        if (view != &sender)
            view->SyncCursorTick(trade);
    }
}

void CTickPaneWnd::BroadcastChartSettings(const CTickChildWnd& sender)
{
    for (CTickChildWnd* view : std::vector(m_shownViews)) {
        if (view != &sender)
            view->OnChartSettingsChanged();
    }
}
