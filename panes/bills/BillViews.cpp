// The pages of the bill trades: their rates as a chart (module 18), and a list (module 19).
#include "modules/records/StockAttr.h"
#include "panes/bills/BillList.h"
#include "panes/bills/FilterPage.h"
#include "panes/bills/ModuleViews.h"
#include "panes/bills/RadioBar.h"
#include "panes/bills/RateChart.h"
#include "platform/drawing/Theme.h"
#include "platform/printing/PrintedTable.h"

namespace {

constexpr UINT IDS_CHART_PAGE = 42180, IDS_LIST_PAGE = 42190;
constexpr UINT IDC_FILTER_PAGE = 1000, IDC_FILTER_STRIP = 1001;
const CString BILL_TRADES = "SIRQ.TW";

// A page with bill trades below a web page that filters them. The history stores the filter with each visit.
class CBillModuleWnd : public CTickChartBaseModuleWnd {
public:
    // The history gets the page's text as it stands, and ReturnToPlace later receives the same
    // text. One that can't be parsed is ignored, and the current filter stays.
    CString GetPlace() const override { return m_page->GetFilterText(); }
    void ReturnToPlace(cstr place) override
    {
        if (ParseBillFilter(place, m_form))
            ShowFilter(place);
    }
    BOOL AcceptsTypedText() const override { return !m_page->GetHtmlCtrl().IsEditing(); }

protected:
    CBillModuleWnd(std::unique_ptr<CTickChildWnd> view, std::unique_ptr<CTickChartChequeRateHtmlWnd> page,
                   BillFilter::Form form, const BillFilter& filter)
        : CTickChartBaseModuleWnd(std::move(view))
        , m_page(std::move(page))
        , m_form(form)
        , m_filter(filter)
    {
    }

    // Passes a filter on to the view. It is called for each filter taken, also for the first one,
    // which CreateHead shows after the derived object has been constructed.
    virtual void ApplyFilter(const BillFilter& filter) = 0;

    void ShowFilter(const BillFilter& filter) { ShowFilter(WriteBillFilter(filter, m_form)); }
    const BillFilter& GetFilter() const { return m_filter; }

    void CreateHead() override
    {
        m_page->Create(nullptr, "", WS_CHILD | WS_VISIBLE, {}, this, IDC_FILTER_PAGE);
        m_page->m_onChosen = [this](cstr filter) {
            // The page has already loaded itself with this filter before it calls back. ShowFilter
            // would load it a second time.
            TakeFilter(filter);
            SetFocus();  // takes the focus back from the filter page, where the user typed
        };
        ShowFilter(m_filter);
    }

    int PlaceHead(int width) override
    {
        // The page gets room for five lines of text, but at most a third of the window. With text
        // 16 high that is 5 * (16 + 8) = 120, or 100 if the window is only 300 high.
        constexpr int LINES = 5, LINE_GAP = 8;
        const int height = LINES * (GetFontSize().GetFont(FontKind::Text).GetHeight() + LINE_GAP);
        m_page->MoveWindow({0, 0, width, std::min(height, GetClientRect().Height() / 3)});
        return m_page->GetClientRect().Height();
    }

    void SetHeadFont(const CFontSize& font) override { m_page->SetFontSize(font); }

    void OnDateChanged(cstr date) override { m_page->FireTradeDateChange(date); }

    void ShowAsked(cstr symbol) override
    {
        // These pages can show nothing but bill trades, so a symbol of another type is replaced by
        // BILL_TRADES.
        const bool isBills = CStaticKey(symbol).GetSymbolType() == SymbolType::BillTrades;
        ShowSymbol(isBills ? CString(symbol) : BILL_TRADES);
    }

    const std::unique_ptr<CTickChartChequeRateHtmlWnd> m_page;

private:
    // Sets the filter from outside the page: the page loads it, then the view takes it. Both the
    // history and the radio buttons come through here.
    void ShowFilter(cstr text)
    {
        m_page->ShowFilter(text);
        TakeFilter(text);
    }

    void TakeFilter(cstr text)
    {
        // Text that can't be parsed leaves the filter as it was; the view is then given the old
        // one again.
        m_filter = ParseBillFilter(text, m_form).value_or(m_filter);
        ApplyFilter(m_filter);
    }

    BillFilter::Form m_form;
    BillFilter m_filter;
};

// The chart starts with tenors of 1 to 30 days and everything else chosen, which is written as
// "10,1,30-1,2,3,4,5-1,2".
class CTickChartChequeRateBaseModuleWnd : public CBillModuleWnd {
public:
    CTickChartChequeRateBaseModuleWnd()
        : CBillModuleWnd(std::make_unique<CTickChartChequeRateModuleWnd>(),
                         std::make_unique<CTickChartChequeRateHtmlWnd>(), BillFilter::Form::Chart, {.mostDays = 30})
    {
    }

private:
    void ApplyFilter(const BillFilter& filter) override { GetView<CTickChartChequeRateModuleWnd>().SetFilter(filter); }
};

// Radio buttons that choose one category or all, and one kind of trade or all.
class CTickChartTSSelectWnd : public CRadioBar {
public:
    CTickChartTSSelectWnd()
        : CRadioBar({{60150, 60151, 6}, {60157, 60158, 3}})
    {
    }

    // Group 0 is the category and group 1 the kind of trade, here as in Take.
    void Show(const BillFilter& filter)
    {
        Choose(0, OptionOf(filter.categories));
        Choose(1, OptionOf(filter.tradeKinds));
    }

    // Changes one group and leaves the rest of the filter alone, including the tenors, for which
    // there are no buttons. Option 0 restores the default set, which holds all numbers; option 3
    // of group 0 leaves only category 3.
    static void Take(BillFilter& filter, int group, int option)
    {
        if (group == 0)
            filter.categories = option == 0 ? BillFilter().categories : std::bitset<6>().set(option);
        else
            filter.tradeKinds = option == 0 ? BillFilter().tradeKinds : std::bitset<3>().set(option);
    }

private:
    template <std::size_t Size>
    static int OptionOf(const std::bitset<Size>& set)
    {
        // Bit 0 is unused, so a full set has Size - 1 bits: five categories or two kinds.
        if (set.count() == Size - 1)
            return 0;
        // A single bit gives its own number, 0b001000 giving 3. An empty set, or several but not
        // all, matches no option and gives -1.
        return set.count() == 1 ? std::countr_zero(set.to_ulong()) : -1;
    }
};

class CTickTSBaseModuleWnd : public CBillModuleWnd {
public:
    CTickTSBaseModuleWnd()
        : CBillModuleWnd(std::make_unique<CTickTSModuleWnd>(), std::make_unique<DUZChequeRateDetailHtmlWnd>(),
                         BillFilter::Form::List, {.mostDays = 180})
    {
    }
    std::unique_ptr<PrintedTable> PreparePrint() const override { return GetView<CTickTSModuleWnd>().PreparePrint(); }

private:
    void CreateHead() override
    {
        // The strip must exist before the base class creates the page, because that shows the
        // first filter and so calls ApplyFilter, which sets the buttons.
        m_strip.Create(this, IDC_FILTER_STRIP);
        m_strip.m_onChosen = [this](int group, int option) {
            // Starts from the current filter, so that a click keeps what was chosen on the page.
            // ShowFilter then brings the page, the buttons and the list into line.
            BillFilter filter = GetFilter();
            CTickChartTSSelectWnd::Take(filter, group, option);
            ShowFilter(filter);
        };
        CBillModuleWnd::CreateHead();
    }

    int PlaceHead(int width) override
    {
        // The strip lies directly below the page. If the page ends at 100 and the strip needs 24,
        // it covers 100 to 124, and 124 is returned as the end of the head.
        const int top = CBillModuleWnd::PlaceHead(width);
        const int bottom = top + m_strip.GetNeededHeight(width);
        m_strip.MoveWindow({0, top, width, bottom});
        return bottom;
    }

    void SetHeadFont(const CFontSize& font) override
    {
        CBillModuleWnd::SetHeadFont(font);
        m_strip.SetFont(font);
    }

    void ApplyFilter(const BillFilter& filter) override
    {
        // The buttons follow choices made on the page too, since each filter passes through here.
        m_strip.Show(filter);
        GetView<CTickTSModuleWnd>().SetFilter(filter);
    }

    CTickChartTSSelectWnd m_strip;
};

const ModuleView<CTickChartChequeRateBaseModuleWnd> chart{18, IDS_CHART_PAGE};
const ModuleView<CTickTSBaseModuleWnd> list{19, IDS_LIST_PAGE};

}  // namespace
