// The views of the trade query pane. One joins with a line in its own source:
//
//     static const TradeQueryView view{{QuickLayout::OpenPositions}, MakePositionsView};
//
// It is sent ID_ACTIVATE_TRADE_VIEW before it is shown, and WM_TRADE_QUERIED whenever its page or tab comes up.
#pragma once

#include <initializer_list>
#include <memory>

class CQuickReportModeData;
class CWnd;

// Makes the window too, as a hidden child; null when that fails. `settings` outlive the view.
using TradeQueryViewMaker = std::unique_ptr<CWnd> (*)(CWnd& pane, CQuickReportModeData& settings);

struct TradeQueryView {
    TradeQueryView(std::initializer_list<int> layouts, TradeQueryViewMaker make);
};

TradeQueryViewMaker FindViewForLayout(int layout);  // null: the program has no view for the layout
