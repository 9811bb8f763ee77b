#pragma once

#include "modules/lists/ListID.h"
#include "panes/tick/TickKinds.h"
#include "ui/style/FontSize.h"

class CPageData;
class CStockList;

enum class SplitRow { First, Second };

// What a split page shows. CPageData::SplitData has it as a text.
struct CSplitSettings {
    static constexpr int SYMBOL_COUNTS[] = {2, 3, 4, 6, 9};
    // In the order in which the keys step through them
    static constexpr int KINDS[] = {
        TickKind::Chart,
        TickKind::Quote,
        TickKind::Trades,
        TickKind::BestBidAsk,
        TickKind::PriceVolumeAnalysis,
        TickKind::PriceVolumeTable,
        TickKind::PriceVolumeChart,
        TickKind::VolumeTable,
        TickKind::OddQuote,
    };

    // reads the settings from a text; missing or invalid parts get their defaults
    static CSplitSettings Parse(cstr text);
    CString Format() const;

    // True if the page has two rows of panes, each with its own kind of content. This is so for up to three symbols.
    bool HasTwoRows() const { return !IsForTraders() && symbolCount <= 3; }
    bool IsForTraders() const { return extra.Contains("HVMSPPage"); }
    int GetPaneCount() const { return HasTwoRows() ? 2 * symbolCount : symbolCount; }
    // Returns how many symbols of the list are shown at a time. On a page for traders, two panes follow no list: the
    // user's orders and the integrated view.
    int GetListedCount() const { return IsForTraders() ? symbolCount - 2 : symbolCount; }
    SplitRow RowOf(int pane) const { return HasTwoRows() && pane >= symbolCount ? SplitRow::Second : SplitRow::First; }
    int& KindOf(SplitRow row) { return row == SplitRow::First ? firstKind : secondKind; }

    // The pane's position among the shown symbols; nothing for a pane that follows no list.
    std::optional<int> PlaceOf(int pane) const;
    // shows the next or previous symbols of the list; after its end, the first ones
    void TurnPage(int step, int listLength);

    std::shared_ptr<CPageData> BuildPage(const CStockList* list) const;

    int symbolCount = 3;
    int firstKind = TickKind::Trades;
    int secondKind = TickKind::Chart;
    CFontSize font;
    CListID list;
    int base = 0;  // the list position of the first symbol shown
    CString extra;
};

// SymbolAt returns the ID at a list position, such as "2330.TW". Beyond the end of the list it returns "Blank", which
// empties a pane.
CString SymbolAt(const CStockList* list, int position);
