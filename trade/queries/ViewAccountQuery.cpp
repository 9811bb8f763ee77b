// Creates the account queries for their hosts: a tab of the trade work-space or the trade book, or the trade query
// pane.
#include "trade/queries/ModeViews.h"
#include "trade/queries/PageViews.h"
#include "trade/reports/QuickReportModeData.h"
#include "trade/reports/TradeQueryViews.h"
#include "ui/trade/ViewBase.h"

namespace {

constexpr UINT IDD_REPORT_VIEW = 45690;

// Values of "ViewData" in the broker's layout.
enum Query : DWORD {
    // Only the first value is written out and the others count on from it, up to 8 for Contact. As
    // the numbers come from the layout, a new query belongs at the end: put in between, it would
    // shift those after it.
    Positions = 1,
    OverseasHoldings,
    StockHoldings,
    MatchSums,
    OrdersPage,
    Equity,
    FillsPage,
    Contact
};

// Returns null if the window cannot be created; the view object is then deleted on return.
// Otherwise the caller owns the view.
template <class View, class... Arguments>
std::unique_ptr<CWnd> Make(CWnd& parent, Arguments... arguments)
{
    auto view = std::make_unique<View>(arguments...);
    return view->Create(&parent) ? std::move(view) : nullptr;
}

// A number without a case gives null, just like a window that failed to be created, so callers
// need a single check.
std::unique_ptr<CWnd> MakeQuery(DWORD query, CWnd& parent)
{
    switch (query) {
    case Positions: return Make<CModeViewFutOptTFXQueryOI>(parent);
    case OverseasHoldings: return Make<CModeViewHKStockHolding>(parent);
    case StockHoldings: return Make<CModeViewStockHolding>(parent);
    case MatchSums: return Make<CModeViewStockMatchSum>(parent);
    case OrdersPage: return Make<CModeViewHtmlDlg>(parent, CActReportConfig::Extra::QueryOrder);
    case FillsPage: return Make<CModeViewHtmlDlg>(parent, CActReportConfig::Extra::MatchOrder);
    case Contact: return Make<CModeViewContact>(parent);
    case Equity: return Make<CModeViewFutOptPrivilege2>(parent);
    default: return nullptr;
    }
}

// Overseas holdings differ from the tab: the pane gets the stock holdings view limited to
// sub-brokerage accounts, not CModeViewHKStockHolding. StockHoldings and AnyHoldings have no case
// of their own and take the default.
std::unique_ptr<CWnd> MakeForPane(CWnd& pane, CQuickReportModeData& settings)
{
    switch (settings.GetLayout()) {
    case QuickLayout::OpenPositions: return MakeQuery(Positions, pane);
    case QuickLayout::OverseasHoldings: return Make<CModeViewStockHolding>(pane, AccountKind::SubBrokerage);
    case QuickLayout::OrdersPage: return MakeQuery(OrdersPage, pane);
    case QuickLayout::FillsPage: return MakeQuery(FillsPage, pane);
    case QuickLayout::FuturesEquity: return MakeQuery(Equity, pane);
    case QuickLayout::DaySummary: return MakeQuery(MatchSums, pane);
    default: return MakeQuery(StockHoldings, pane);
    }
}

class CViewAccountQuery : public CViewBase {
public:
    CViewAccountQuery()
        : CViewBase(IDD_REPORT_VIEW)
    {
    }

    void ResetQuest() override
    {
        if (CAccountQueryDlg* query = GetQuery())
            query->CancelQuery();
    }

    // Returns false also when there is no content or the content is not an account query.
    bool SetQueryData(cstr accountId, bool /*queriesAtOnce*/) override
    {
        return GetQuery() && GetQuery()->ShowAccount(accountId);
    }

private:
    void SetViewData(DWORD query) override
    {
        // The new content is created before the former one is deleted. If none can be made, the
        // former goes all the same and the view stays empty.
        m_content = MakeQuery(query, *this);
        if (!m_content)
            return;
        m_content->MoveWindow(GetClientRect());
        m_content->ShowWindow(SW_SHOWNA);
        SetResize(m_content.get(), SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    }

    // The cast gives null both for missing content and for content of another type, so callers
    // test one result.
    CAccountQueryDlg* GetQuery() const { return dynamic_cast<CAccountQueryDlg*>(m_content.get()); }

    std::unique_ptr<CWnd> m_content;
};

const MadeByName<CViewAccountQuery> byName{"CViewAccountQuery"};

// A layout added here needs a case in MakeForPane too, or it shows the stock holdings.
const TradeQueryView inPane{{QuickLayout::StockHoldings, QuickLayout::AnyHoldings, QuickLayout::OpenPositions,
                             QuickLayout::OverseasHoldings, QuickLayout::OrdersPage, QuickLayout::FillsPage,
                             QuickLayout::FuturesEquity, QuickLayout::DaySummary},
                            MakeForPane};

}  // namespace
