// PageFunction: the numbers with which panes, plug-ins and keys ask a main frame for a page. Numbers below Address, and
// those without a name here, stand for addresses in the menu configuration.
#pragma once

namespace PageFunction {
enum : int {
    GroupQuotes = 11,
    FirstOfGroup = GroupQuotes,
    LastOfGroup = 49,
    FirstQuiet = 31,
    LastQuiet = 32,
    Address = 50,
    Trend = 51,
    Technical = 52,
    CommandString = 62
};
}
