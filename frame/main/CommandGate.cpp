/*
 * Judges a command by its number and the user's access alone: a short list passes for everybody,
 * full access passes everything, and the two lower levels each have a list of their own, outside
 * which a command is refused.
 */
#include "frame/main/CommandGate.h"

#include "app/commands/FrameCommands.h"
#include "app/commands/ManagerCommands.h"
#include "app/commands/PageCommands.h"

bool PassesCommandGate(UINT command, UserAccess access)
{
    using namespace FrameCommand;
    const auto within = [&](UINT first, UINT last) { return command >= first && command <= last; };
    // Everybody may leave the program or full screen, change the network settings and test the connection.
    if (access == UserAccess::Full || command == Exit || command == ManagerCommand::NetworkSettings
        || command == ManagerCommand::EnvironmentTest || command == FunctionsPopup || command == FullMenuPopup
        || command == SettingsMenu || command == TradeSettingsMenu || within(MinimizeFullScreen, CloseFullScreen))
        return true;
    // This returns in every case, so the last statement speaks for LoggedOut alone.
    if (access == UserAccess::NoExchanges)
        return command == ManagerCommand::LogOut || command == GeneralMenu || within(FirstGeneral, LastGeneral);
    // LogIn passes here and LogOut does not, the reverse of NoExchanges.
    return command == ManagerCommand::LogIn || command == PageCommand::Refresh
           || within(FirstWorkspaceTab, LastWorkspaceLink) || within(FirstWorkspace, LastWorkspace)
           || within(FirstRecentPage, LastRecentPage);
}
