#include "trade/quickorder/ladder/LadderKeys.h"

#include "platform/windows/Keys.h"
#include "trade/quickorder/settings/QTModeData4.h"

namespace {

struct HotKey {
    UINT key;
    bool withShift;
    int function;
};

constexpr HotKey hotKeys[] = {
    {VK_LEFT, false, KeyFunction::Buy},
    {VK_RIGHT, false, KeyFunction::Sell},
    {VK_UP, false, KeyFunction::Better},
    {VK_DOWN, false, KeyFunction::Worse},
    {VK_SPACE, false, KeyFunction::CancelAll},
    {VK_OEM_2, false, KeyFunction::CancelBuys},
    {VK_DIVIDE, false, KeyFunction::CancelBuys},
    {'8', true, KeyFunction::CancelSells},
    {VK_MULTIPLY, false, KeyFunction::CancelSells},
    {VK_LEFT, true, KeyFunction::BuyAtMarket},
    {VK_RIGHT, true, KeyFunction::SellAtMarket},
};

}  // namespace

std::optional<int> FindKeyFunction(const KeyStroke& stroke)
{
    for (const HotKey& hotKey : hotKeys) {
        const bool mayRepeat = hotKey.function == KeyFunction::Better || hotKey.function == KeyFunction::Worse;
        if (hotKey.key == stroke.key && hotKey.withShift == stroke.withShift && !stroke.withControlOrAlt
            && (mayRepeat || !stroke.isRepeat))
            return hotKey.function;
    }
    return std::nullopt;
}
