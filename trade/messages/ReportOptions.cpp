/*
 * Moves the options between ReportOptions and two stores: single bits of numeric login settings,
 * and ActReportStyle in the user profile. Get and Store walk the same table, so an option added
 * there is both read and written.
 */
#include "trade/messages/ReportOptions.h"

#include "modules/login/LoginInfo.h"
#include "services/UserProfile.h"
#include "services/VelcMgr.h"

namespace {

constexpr int popupStyle = 1, centreStyle = 2;

constexpr struct {
    bool ReportOptions::*member;
    int item;
    int bit;
} bits[] = {
    {&ReportOptions::alerts, LoginItem::ReportFlags, 0x2},
    {&ReportOptions::followsAccounts, LoginItem::ReportFlags, 0x8},
    {&ReportOptions::ofOrders, LoginItem::ReportKinds, 0x1},
    {&ReportOptions::ofFills, LoginItem::ReportKinds, 0x2},
    {&ReportOptions::popupsCloseThemselves, LoginItem::SelfClosingPopups, 0x1},
    {&ReportOptions::light, LoginItem::ReportLight, 0x1},
    {&ReportOptions::sound, LoginItem::ReportSound, 0x1},
};

}  // namespace

ReportOptions ReportOptions::Get()
{
    ReportOptions options;
    for (const auto& [member, item, bit] : bits)
        options.*member = (ToInt(VELSGetLoginInfo(item)) & bit) != 0;
    options.usesCentre = (GetUserProfile().ActReportStyle & centreStyle) != 0;
    return options;
}

void ReportOptions::Store() const
{
    std::map<int, int> items;
    // Options that share an item are combined first, because each item is written once, as one
    // number: alerts and followsAccounts together give 0x2 | 0x8 = 10.
    for (const auto& [member, item, bit] : bits)
        items[item] |= this->*member ? bit : 0;
    for (const auto& [item, value] : items)
        VELSSetLoginInfo(item, std::to_string(value));
    GetUserProfile().ActReportStyle = usesCentre ? centreStyle : popupStyle;
    GetUserProfile().Save();
}
