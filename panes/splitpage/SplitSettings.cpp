/*
 * Turns the settings of a split page into text and back, and builds the page from them. Parse
 * checks counts, kinds and font size against the allowed values, and Format writes the attributes
 * that Parse reads. BuildPage loads a layout for the number of panes and gives the panes their
 * symbols by adding PlaceOf to base, which TurnPage moves by whole screens. A page for traders has
 * a fixed count, its own layout and two panes outside the list.
 */
#include "panes/splitpage/SplitSettings.h"

#include "market/StockList.h"
#include "modules/xml/XmlDoc.h"
#include "pages/model/PageData.h"
#include "panes/tick/TickModeData.h"

namespace {

using Access = CXmlAttrSet::Access;

constexpr int integratedPane = 3, ordersPane = 4;  // indices of two panes on the page for traders
constexpr const char *ordersLayout = "8", *followsQuotes = "2";

// A layout in which one pane is large enough for the whole order form.
constexpr const char* tradersLayout = "9_1.vels";

// Counts panes, not symbols: 2 symbols in two rows need 4 panes and share a layout with 4 symbols,
// just as 3 share one with 6.
const char* LayoutFor(int paneCount)
{
    return paneCount == 4 ? "4.vels" : paneCount == 6 ? "6.vels" : "9.vels";
}

std::unique_ptr<CModeData> MakeOrders()
{
    // The document only carries the attributes into Load below; nothing keeps it afterwards.
    const CXmlDoc document("Mode");
    auto attributes = CXmlAttrSet::Create(document.GetRoot(), Access::Write);
    attributes->SetText("Layout", ordersLayout);
    attributes->Set("SyncTradeBar", true);
    attributes->SetText("MiniSyncType", followsQuotes);
    std::unique_ptr<CModeData> settings = MakeModeData(PaneMode::QuickReport);
    settings->Load(*attributes, PAGE_VERSION);
    settings->SetInit(1);
    return settings;
}

}  // namespace

CSplitSettings CSplitSettings::Parse(cstr text)
{
    CSplitSettings settings;
    CXmlDoc document;
    if (!document.LoadString(text))
        return settings;
    const auto set = CXmlAttrSet::Create(document.GetRoot(), Access::Read);
    // Leaves the value as it was if the stored number is missing or not allowed, so
    // SymbolCount='5' keeps the default of 3.
    const auto take = [&](const char* name, int& value, const auto& allowed) {
        if (const auto stored = set->Get<int>(name); stored && std::ranges::count(allowed, *stored) > 0)
            value = *stored;
    };
    take("SymbolCount", settings.symbolCount, SYMBOL_COUNTS);
    take("SubChart1", settings.firstKind, KINDS);
    take("SubChart2", settings.secondKind, KINDS);
    int fontSize = 0;
    take("FontSize", fontSize, CFontMgr2::SIZES);
    settings.font.SetSize(fontSize);
    settings.font.SetTextFace(set->GetText("TextFontFace").value_or(""));
    settings.font.SetDigitFace(set->GetText("DigitFontFace").value_or(""));
    settings.list.FromString(set->GetText("WatchListID").value_or(""));
    settings.base = std::max(0, set->Get<int>("BaseSymbolIndex").value_or(0));
    settings.extra = set->GetText("Extra").value_or("");
    // Has to follow the reading of extra, which IsForTraders looks at. PlaceOf has nine entries
    // for such a page, so another stored count must not survive.
    if (settings.IsForTraders())
        settings.symbolCount = 9;
    return settings;
}

CString CSplitSettings::Format() const
{
    const CXmlDoc document("data");
    const auto set = CXmlAttrSet::Create(document.GetRoot(), Access::Write);
    set->Set("FontSize", font.GetOwnSize());
    set->SetText("TextFontFace", font.GetTextFace());
    set->SetText("DigitFontFace", font.GetDigitFace());
    set->Set("SymbolCount", symbolCount);
    set->Set("SubChart1", firstKind);
    set->Set("SubChart2", secondKind);
    set->SetText("WatchListID", list.ToString());
    set->Set("BaseSymbolIndex", base);
    set->SetText("Extra", extra);
    return XmlTextOf(document.GetRoot());
}

std::optional<int> CSplitSettings::PlaceOf(int pane) const
{
    // Indexed by pane, 0 to 8. Read in rows of three, the places run clockwise around the middle:
    // 0 1 2 along the top, 3 at the right, then 4 5 6 back along the bottom.
    constexpr int aroundTheMiddle[] = {0, 1, 2, -1, -1, 3, 6, 5, 4};
    // The remainder makes a second row repeat the symbols of the first: with 3 symbols, pane 4 has
    // place 1.
    if (!IsForTraders())
        return pane % symbolCount;
    return aroundTheMiddle[pane] < 0 ? std::nullopt : std::optional(aroundTheMiddle[pane]);
}

void CSplitSettings::TurnPage(int step, int listLength)
{
    const int shown = GetListedCount();
    if (listLength <= 0)
        return;
    // With 7 shown of 14, a step back from 0 gives -7 and then 13 / 7 * 7 = 7, the start of the
    // last screen. Without the 1 subtracted it would be 14, beyond the list.
    base += step * shown;
    if (base >= listLength)
        base = 0;
    else if (base < 0)
        base = (listLength - 1) / shown * shown;
}

std::shared_ptr<CPageData> CSplitSettings::BuildPage(const CStockList* stocks) const
{
    const Result<CLayout> layout = LoadLayoutFromRcFile(IsForTraders() ? tradersLayout : LayoutFor(GetPaneCount()));
    // If the layout cannot be loaded, a default one takes its place, so the caller still gets a
    // page.
    auto page = std::make_shared<CPageData>(layout ? *layout : CLayout());
    for (int pane = 0; pane < page->GetPaneCount(); ++pane) {
        CPaneData& tab = *page->GetActivePaneData(pane);
        page->GetPane(pane)->ShowTab = false;
        // If QuickReport is not built, this pane goes on below and becomes a chart.
        if (IsForTraders() && pane == ordersPane && IsModeBuilt(PaneMode::QuickReport)) {
            tab.SetMode(PaneMode::QuickReport);
            tab.AddModeData(MakeOrders());
            continue;
        }
        auto settings = std::make_unique<CTickModeData>();
        settings->m_layout = TickLayout::Single;
        settings->m_showTab = false;
        settings->m_subchart = IsForTraders() ? pane == integratedPane ? TickKind::Integrated : TickKind::Chart
                               : RowOf(pane) == SplitRow::First ? firstKind
                                                                : secondKind;
        settings->m_yScale = PriceRangeMode::Automatic;
        settings->m_font = font;
        settings->m_listID = list;
        // A pane without a place shows the first symbol of the current screen.
        settings->m_symbolID = SymbolAt(stocks, base + PlaceOf(pane).value_or(0));
        settings->SetInit(1);
        tab.SetMode(PaneMode::Tick);
        tab.AddModeData(std::move(settings));
    }
    return page;
}

// A null list counts as an empty one. The position must not be negative, which holds for base plus
// a place.
CString SymbolAt(const CStockList* list, int position)
{
    return list && position < list->GetCount() ? CString(list->GetSymbolID(position)) : CString("Blank");
}
