/*
 * Describes the kinds of trade an order bar can offer in one constant table and answers all
 * queries from it. GetTrades filters the rows by the support bits passed in. A value it returned
 * then leads GetCaption and CreateForm back to its row through KindOf, for the title, the dialog
 * template and the trade type the form starts with.
 */
#include "ui/trade/bars/TradeBarLayout.h"

#include "platform/resources/Resources.h"
#include "ui/trade/bars/TradeBarForm.h"

namespace {

constexpr UINT IDD_SHARES_FORM = 45621, IDD_CONTRACT_FORM = 45622;
constexpr UINT IDD_COMBINATION_FORM = 45623, IDD_SPREAD_FORM = 45624;

constexpr UINT IDS_SECURITIES = 45620;     // 證券
constexpr UINT IDS_ODD_SHARES = 45621;     // 零股
constexpr UINT IDS_FUTURES = 45622;        // 期貨
constexpr UINT IDS_OPTIONS = 45623;        // 選擇權
constexpr UINT IDS_COMBINATION = 45624;    // 選擇權複式
constexpr UINT IDS_SPREAD = 45625;         // 期貨價差
constexpr UINT IDS_EMERGING = 45626;       // 興櫃
constexpr UINT IDS_SUB_BROKERAGE = 38854;  // 複委託

struct TradeKind {
    int trade, supportBit, tradeType;
    UINT captionId, templateId;
};

// The order of the rows is the order of the tabs. Securities and OddShares share one support bit,
// so that bit alone yields two tabs.
constexpr TradeKind tradeKinds[] = {
    {TRADE_TYPE::Securities, SupportTrade::Securities, NyT_TT::WholeLots, IDS_SECURITIES, IDD_SHARES_FORM},
    {TRADE_TYPE::OddShares, SupportTrade::Securities, NyT_TT::OddInSession, IDS_ODD_SHARES, IDD_SHARES_FORM},
    {TRADE_TYPE::Emerging, SupportTrade::Emerging, NyT_TT::Emerging, IDS_EMERGING, IDD_SHARES_FORM},
    {TRADE_TYPE::Futures, SupportTrade::Futures, NyT_TT::Futures, IDS_FUTURES, IDD_CONTRACT_FORM},
    {TRADE_TYPE::FuturesSpread, SupportTrade::Futures, NyT_TT::FuturesSpread, IDS_SPREAD, IDD_SPREAD_FORM},
    {TRADE_TYPE::Options, SupportTrade::Options, NyT_TT::Options, IDS_OPTIONS, IDD_CONTRACT_FORM},
    {TRADE_TYPE::OptionCombination, SupportTrade::OptionCombination, NyT_TT::OptionCombination, IDS_COMBINATION,
     IDD_COMBINATION_FORM},
    {TRADE_TYPE::SubBrokerage, SupportTrade::SubBrokerage, NyT_TT::SubBrokerage, IDS_SUB_BROKERAGE, IDD_SHARES_FORM},
};

const TradeKind& KindOf(int trade)
{
    // There is no check for a missing row: `trade` must be in the table, because the end iterator
    // must not be dereferenced.
    return *std::ranges::find(tradeKinds, trade, &TradeKind::trade);
}

const MadeByName<CTradeBarLayout> byName{"CTradeBarLayout"};

}  // namespace

std::vector<int> CTradeBarLayout::GetTrades(int supportTrade) const
{
    std::vector<int> trades;
    for (const TradeKind& kind : tradeKinds) {
        if (supportTrade & kind.supportBit)
            trades.push_back(kind.trade);
    }
    return trades;
}

CString CTradeBarLayout::GetCaption(int trade) const
{
    return LoadString(KindOf(trade).captionId);
}

std::unique_ptr<CTradeBarForm> CTradeBarLayout::CreateForm(int trade, CWnd& bar) const
{
    auto form = std::make_unique<CTradeBarForm>(KindOf(trade).tradeType);
    // If Create fails, `form` still owns the object and deletes it on return.
    return form->Create(KindOf(trade).templateId, &bar) ? std::move(form) : nullptr;
}
