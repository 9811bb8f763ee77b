// The settings sheet of the trade query pane.
#include "modules/trade/logic/DealMgr.h"
#include "panekit/framework/sheet/SettingsPages.h"
#include "platform/resources/Resources.h"
#include "trade/reports/QuickReportModeData.h"
#include "trade/reports/TradeQueryViews.h"

namespace {

constexpr UINT IDS_PAGE_GENERAL = 60190;  // 一般
constexpr UINT IDS_CONTENT = 45692;       // 顯示內容
constexpr UINT IDS_SYNC_BASE = 45693;     // 不同步, 雙向同步, 只同步報價, 只同步交易
constexpr UINT IDS_STOCK = 38851;         // 證券
constexpr UINT IDS_FUT_OPT = 38852;       // 期權
constexpr UINT IDS_OVERSEAS = 38854;      // 複委託
constexpr UINT IDS_SYNC_SYMBOL = 62985;   // 同步商品

using Data = CQuickReportModeData;
using namespace QuickLayout;
using namespace SupportTrade;

// The rows appear in the settings sheet in this order. Those without a text id, such as
// OpenPositions, show their title alone.
constexpr struct {
    int layout;
    int markets;            // SupportTrade bits; the layout is offered only if the service trades one of these markets
    UINT marketTextId = 0;  // the market's name, added to the layout's title if that doesn't contain it
} contents[] = {
    {StockOrders, Securities, IDS_STOCK},
    {FutOptOrders, Futures, IDS_FUT_OPT},
    {OverseasOrders, SubBrokerage, IDS_OVERSEAS},
    {StockFills, Securities, IDS_STOCK},
    {FutOptFills, Futures, IDS_FUT_OPT},
    {OverseasFills, SubBrokerage, IDS_OVERSEAS},
    {StockHoldings, Securities, IDS_STOCK},
    {OverseasHoldings, SubBrokerage, IDS_OVERSEAS},
    {OpenPositions, Futures},
    {OrderEntry, Securities | Futures | SubBrokerage},
    {FuturesEquity, Futures},
    {DaySummary, Securities},
    {StockOrderSummary, Securities},
};

ChoiceItems ListContents()
{
    // A market counts if either the service or the accounts support it, so the two sets of bits
    // are joined.
    const int markets = DealMgr()->GetSupportTrade() | DealMgr()->GetAccountSupportTrade();
    ChoiceItems items;
    for (const auto& content : contents) {
        const CString market =
            content.marketTextId != 0 ? CString(" - " + LoadString(content.marketTextId)) : CString();
        // A layout must pass three tests: one of its markets is supported, a view exists for it,
        // and FitToAccounts returns it unchanged. OrderEntry has three market bits, so a single
        // supported market is enough for its first test.
        if ((markets & content.markets) && FindViewForLayout(content.layout)
            && Data::FitToAccounts(content.layout) == content.layout)
            items.emplace_back(content.layout, LoadString(GetLayoutTitleId(content.layout)) + market);
    }
    return items;
}

// Builds a choice from a getter and a setter of Data. The items are copied into the field, so the
// list stays as it was when the page was built.
SettingField NumberChoice(UINT labelId, int (Data::*get)() const, void (Data::*set)(int), ChoiceItems items)
{
    return {
        SettingField::Kind::Choice, labelId,
        [get](const CModeData& data) { return (static_cast<const Data&>(data).*get)(); },
        [set](CModeData& data, const SettingValue& value) { (static_cast<Data&>(data).*set)(std::get<int>(value)); },
        [items] { return items; }};
}

std::vector<SettingsPage> QuickReportPages()
{
    // ListContents runs on each call, so new pages reflect the markets supported by then. The sync
    // choice depends on the layout in the edited data and applies to the order form alone.
    return {{IDS_PAGE_GENERAL,
             {
                 NumberChoice(IDS_CONTENT, &Data::GetLayout, &Data::SetLayout, ListContents()),
                 NumberChoice(IDS_SYNC_SYMBOL, &Data::GetMiniSyncType, &Data::SetMiniSyncType,
                              NumberedItems(MiniSync::None, MiniSync::TradeOnly, IDS_SYNC_BASE))
                     .When<Data>([](const Data& data) { return data.GetLayout() == OrderEntry; }),
             }}};
}

// Passes the function and not its result. This object is constructed at program start, too early
// to ask DealMgr for markets.
const SettingsSheet sheet{PaneMode::QuickReport, QuickReportPages};

}  // namespace
