// The views that the trade query pane can show. A view registers itself with a line in its own source file:
//
//     static const TradeQueryView view{{QuickLayout::OpenPositions}, MakePositionsView};
//
// The view gets ID_ACTIVATE_TRADE_VIEW before it is shown, and WM_TRADE_QUERIED whenever its page or tab is opened.
#pragma once

#include <initializer_list>
#include <memory>

class CQuickReportModeData;
class CWnd;

// Creates a view with its window, as a hidden child of `pane`. Null if that fails. `settings` exist longer than the
// view.
using TradeQueryViewMaker = std::unique_ptr<CWnd> (*)(CWnd& pane, CQuickReportModeData& settings);

struct TradeQueryView {
    TradeQueryView(std::initializer_list<int> layouts, TradeQueryViewMaker make);
};

TradeQueryViewMaker FindViewForLayout(int layout);  // null: the program has no view for the layout
