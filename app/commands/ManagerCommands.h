// The commands that the application manager handles, for the tray menu and for the main frames.
#pragma once

#include "platform/core/Types.h"

namespace ManagerCommand {
enum : UINT {
    ApplicationsPopup = 1900,
    ShowPopups = 1910,
    NetworkSettings = 1912,
    CommunicationStatus = 1920,
    UserDetails = 1921,
    SystemMessages = 1922,
    ChangePassword = 1927,
    EditSymbolLists = 1928,
    EditColumnSets = 1929,
    AlertSetup = 1930,
    AlertHistory = 1931,
    RefreshData = 1932,
    LogIn = 1940,
    LogOut = 1941,
    Exit = 1942,
    TradeServicesPopup = 1943,

    First = ApplicationsPopup,
    Last = TradeServicesPopup,
};
}
