// The commands that the application manager handles, for the tray menu and for the main frames.
#pragma once

#include "platform/core/Types.h"

namespace ManagerCommand {
enum : UINT {
    FirstApplicationHelp = 1800,  // opens the help of the first registered program
    LastApplicationHelp = 1809,
    ApplicationsPopup = 1900,  // the menu of registered programs; as a command, starts the first of them
    LastApplication = 1909,
    ShowPopups = 1910,
    NetworkSettings = 1912,
    CommunicationStatus = 1920,
    UserDetails = 1921,
    SystemMessages = 1922,
    LogViewer = 1923,
    QuoteLineLog = 1924,
    ReportLineLog = 1925,
    ChangePassword = 1927,
    EditSymbolLists = 1928,
    EditColumnSets = 1929,
    AlertSetup = 1930,
    AlertHistory = 1931,
    RefreshData = 1932,
    HistorySchedule = 1933,
    Help = 1934,
    IdSetup = 1935,
    FuturesPasswordPage = 1936,
    LogIn = 1940,
    LogOut = 1941,
    Exit = 1942,
    TradeServicesPopup = 1943,
    TradeLogIn = 1950,  // login to the first trade service
    TradeLogOut = 1975,

    First = ApplicationsPopup,
    Last = TradeLogOut,

    // Commands in the menus of the main frames
    ReLoginOtherAccount = 6422,
    VersionUpdate = 6438,
    CloudLists = 6293,
    CloudHistory = 6408,
    FirstSpreadsheetLink = 6427,  // links a spreadsheet to quotes; the next two numbers are for bars and for history
    LastSpreadsheetLink = 6429,
    ReinstallCompanion = 6443,
    EnvironmentTest = 9763,
    SendLogs = 12002,
    SpreadsheetSeries = 26047,
    CloudSettings = 26104,
    IdSetupItem = 6699,
    LoginFuturesAccount = 11069,
    MultiAccount = 11075,
    FirstLoginId = 23001,  // the numbers up to LastLoginId are for the login IDs of the active trade service
    LastLoginId = 24000,
};

constexpr bool Includes(UINT id)
{
    return (id >= First && id <= Last) || (id >= FirstLoginId && id <= LastLoginId) || id == ReLoginOtherAccount
           || id == VersionUpdate || id == ReinstallCompanion || id == EnvironmentTest || id == SendLogs
           || (id >= FirstSpreadsheetLink && id <= LastSpreadsheetLink) || id == SpreadsheetSeries || id == CloudLists
           || id == CloudHistory || id == CloudSettings || id == LoginFuturesAccount || id == MultiAccount;
}
}  // namespace ManagerCommand
