#include "trade/frame/TradeViewSpec.h"

namespace {

enum Item { Letter, Service, Deal, TradeType, Account, Flags, ItemCount };
enum Flag { Accepted = 1, PreOrder = 2, Filled = 4 };

TradeViewKind ViewKindOf(int flags)
{
    return flags & PreOrder   ? TradeViewKind::PreOrder
           : flags & Filled   ? TradeViewKind::Match
           : flags & Accepted ? TradeViewKind::Query
                              : TradeViewKind::Order;
}

void ChooseGroup(TradeViewSpec& spec, int dealType)
{
    const int kind = DealTypeToGroupKind(dealType);
    spec.groupKind = kind == GroupKind::None ? GroupKind::Securities : kind;
    if (dealType == NyT_DEAL::Securities
        && (spec.tradeType == NyT_TT::OddAfterHours || spec.tradeType == NyT_TT::FixedPrice)) {
        spec.groupKind = spec.tradeType == NyT_TT::OddAfterHours ? GroupKind::OddShares : GroupKind::AfterHours;
        spec.fallbackKind = GroupKind::Securities;
    }
}

}  // namespace

TradeViewSpec TradeViewSpec::Parse(cstr text)
{
    std::vector<CString> items = Split(text, ':');
    if (items.size() <= Deal)
        return {};
    items.resize(ItemCount);
    TradeViewSpec spec{.tsid = items[Service]};
    const bool isQuery = EqualsNoCase(items[Letter], "Q");
    if (isQuery || EqualsNoCase(items[Letter], "F")) {
        spec.form = isQuery ? Form::Query : Form::Order;
        spec.tradeType = ToInt(items[TradeType]);
        spec.accountId = items[Account];
        spec.viewKind = ViewKindOf(items[Flags].empty() ? (isQuery ? Accepted : 0) : ToInt(items[Flags]));
        ChooseGroup(spec, ToInt(items[Deal]));
    } else if (const auto point = Split(items[Deal], ','); EqualsNoCase(items[Letter], "M") && point.size() >= 2) {
        spec.form = Form::Explicit;
        spec.location = {ToInt(point[0]), ToInt(point[1])};
    }
    return spec;
}
