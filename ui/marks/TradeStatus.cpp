#include "ui/marks/TradeStatus.h"

#include "protocol/feed/Kinds.h"
#include "ui/style/Colors.h"

namespace {

constexpr UINT IDS_HALTED = 40114;               // 暫停交易
constexpr UINT IDS_CLOSE_DEFERRED = 40115;       // 暫緩收盤
constexpr UINT IDS_OPEN_DEFERRED = 40118;        // 暫緩開盤
constexpr UINT IDS_MATCH_DEFERRED_MARK = 64623;  // 緩
constexpr UINT IDS_HALTED_MARK = 64624;          // 停
constexpr UINT IDS_OPEN_DEFERRED_MARK = 64625;   // 開
constexpr UINT IDS_CLOSE_DEFERRED_MARK = 64626;  // 收
constexpr UINT IDS_DEFERRED_FALLING = 64627;     // 暫緩撮合且瞬間趨跌
constexpr UINT IDS_DEFERRED_RISING = 64628;      // 暫緩撮合且瞬間趨漲

}  // namespace

std::optional<TradeStatus> GetTradeStatus(int state, int deferredMatch)
{
    using namespace Color;
    if (state == TradingState::Halted)
        return TradeStatus{IDS_HALTED_MARK, IDS_HALTED, IconSuspendState, IconSuspendStateBG};
    if (state == TradingState::CloseDeferred)
        return TradeStatus{IDS_CLOSE_DEFERRED_MARK, IDS_CLOSE_DEFERRED, IconDelayTrade, IconDelayTradeBG};
    if (state == TradingState::OpenDeferred)
        return TradeStatus{IDS_OPEN_DEFERRED_MARK, IDS_OPEN_DEFERRED, IconDelayOpen, IconDelayOpenBG};
    if (deferredMatch == DEFERRED_FALLING)
        return TradeStatus{IDS_MATCH_DEFERRED_MARK, IDS_DEFERRED_FALLING, QuoteToolTipSuspendDown,
                           QuoteToolTipSuspendDownBG};
    if (deferredMatch == DEFERRED_RISING)
        return TradeStatus{IDS_MATCH_DEFERRED_MARK, IDS_DEFERRED_RISING, QuoteToolTipSuspendUp,
                           QuoteToolTipSuspendUpBG};
    return std::nullopt;
}
