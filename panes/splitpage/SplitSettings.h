#pragma once

#include "modules/lists/ListID.h"
#include "panes/tick/TickKinds.h"
#include "ui/style/FontSize.h"

class CPageData;
class CStockList;

enum class SplitRow { First, Second };

// What a split page shows. The page's data hold it as a text.
struct CSplitSettings {
    static constexpr int SYMBOL_COUNTS[] = {2, 3, 4, 6, 9};
    // In the order in which the keys go through them.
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

    static CSplitSettings Parse(cstr text);  // parts that are missing or unsound get their defaults
    CString Format() const;

    // Few symbols stand in two rows, each row with a content of its own. A page for traders has nine panes, one of them
    // for the user's orders and one for the integrated view.
    bool HasTwoRows() const { return !IsForTraders() && symbolCount <= 3; }
    bool IsForTraders() const { return extra.Contains("HVMSPPage"); }
    int GetPaneCount() const { return HasTwoRows() ? 2 * symbolCount : symbolCount; }
    int GetListedCount() const { return IsForTraders() ? symbolCount - 2 : symbolCount; }  // symbols at a time
    SplitRow RowOf(int pane) const { return HasTwoRows() && pane >= symbolCount ? SplitRow::Second : SplitRow::First; }
    int& KindOf(SplitRow row) { return row == SplitRow::First ? firstKind : secondKind; }

    // The symbol's place among those that are shown; nothing for a pane that follows no list.
    std::optional<int> PlaceOf(int pane) const;
    void TurnPage(int step, int listLength);  // round and round

    std::shared_ptr<CPageData> BuildPage(const CStockList* list) const;

    int symbolCount = 3;
    int firstKind = TickKind::Trades;
    int secondKind = TickKind::Chart;
    CFontSize font;
    CListID list;
    int base = 0;  // the place in the list of the first symbol that is shown
    CString extra;
};

// "2330.TW"; beyond the end of the list a text that empties a pane.
CString SymbolAt(const CStockList* list, int position);
