// The numbers by which panes, plug-ins and keys ask a main frame for a page (IMainFrame::ExecuteFunction). Those below
// Address, and those that are not named, are addresses of the menu's configuration.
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
