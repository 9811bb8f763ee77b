/*
 * Maps a key stroke to an order function with two tables: characters for keys whose place differs
 * between keyboards, and key codes with an exact shift state for the rest.
 */
#include "trade/quickorder/ladder/LadderKeys.h"

#include "platform/windows/Keys.h"
#include "trade/quickorder/settings/QTModeData4.h"

namespace {

struct HotKey {
    UINT key;
    bool withShift;
    int function;
};

constexpr std::pair<char, int> hotCharacters[] = {
    {'/', KeyFunction::CancelBuys},
    {'*', KeyFunction::CancelSells},
};

constexpr HotKey hotKeys[] = {
    {VK_LEFT, false, KeyFunction::Buy},          {VK_RIGHT, false, KeyFunction::Sell},
    {VK_UP, false, KeyFunction::Better},         {VK_DOWN, false, KeyFunction::Worse},
    {VK_SPACE, false, KeyFunction::CancelAll},   {VK_LEFT, true, KeyFunction::BuyAtMarket},
    {VK_RIGHT, true, KeyFunction::SellAtMarket},
};

}  // namespace

std::optional<int> FindKeyFunction(const KeyStroke& stroke)
{
    // Leaves combinations with Ctrl or Alt to other uses.
    if (stroke.withControlOrAlt)
        return std::nullopt;
    // Shift is ignored here, as some keyboards need it to type these characters.
    for (const auto& [character, function] : hotCharacters) {
        if (character == stroke.character && !stroke.isRepeat)
            return function;
    }
    for (const HotKey& hotKey : hotKeys) {
        // Holding Up moves the price on and on, while a held Left buys once.
        const bool mayRepeat = hotKey.function == KeyFunction::Better || hotKey.function == KeyFunction::Worse;
        if (hotKey.key == stroke.key && hotKey.withShift == stroke.withShift && (mayRepeat || !stroke.isRepeat))
            return hotKey.function;
    }
    return std::nullopt;
}
