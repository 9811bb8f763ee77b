#include "frame/manager/LaunchCommands.h"

#include "app/commands/ManagerCommands.h"
#include "modules/log/Log.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/utility/NetUtil.h"
#include "services/Session.h"
#include "services/VelcMgr.h"

namespace {

constexpr std::string_view words[] = {"launchIlvo", "loginIlvo",   "logoutIlvo",
                                      "reloadIlvo", "reloadIlvo2", "reloginIlvo"};
// Word: what the broker's web site can ask for, in the order of `words`.
enum class Word { Launch, Login, Logout, Reload, ReloadOthers, Relogin };

CString ValueOf(cstr attributes, cstr name)
{
    for (cstr attribute : Split(attributes, '&')) {
        if (attribute.starts_with(name + "="))
            return attribute.Mid(name.GetLength() + 1);
    }
    return {};
}

}  // namespace

bool CLaunchCommands::Obey(cstr text)
{
    const std::vector<CString> items = Split(text, ',', EmptyParts::Skip);
    const auto word = items.empty() ? std::end(words) : std::ranges::find(words, std::string_view(items[0]));
    if (word == std::end(words))
        return false;
    MainLog().Info("A launch command has arrived: {}", *word);
    if (items.size() < 2 || !IsTradeLoginEdition())
        return true;

    const CString attributes = CUrlEncoder::Decode(items[1]);
    const Values values{ValueOf(attributes, "a"), ValueOf(attributes, "b"), ValueOf(attributes, "c")};
    const bool isOfUser = EqualsNoCase(values.id, GetLoginUser());
    const bool hasNews = (!values.token.empty() && values.token != m_values.token)
                         || (!values.futuresPassword.empty() && values.futuresPassword != m_values.futuresPassword);
    switch (static_cast<Word>(word - std::begin(words))) {
    case Word::Launch: LogIn(values); break;
    case Word::Login: break;
    case Word::Logout:
        if (IsLoggedIn() && (values.id.empty() || isOfUser))
            Logout();
        break;
    case Word::Reload:
    case Word::ReloadOthers: Reload(values); break;
    case Word::Relogin:
        if (!IsLoggedIn())
            LogIn(values);
        else if (isOfUser && hasNews)
            Reload(values);
    }
    return true;
}

void CLaunchCommands::Store(const Values& values)
{
    for (CString Values::*value : {&Values::id, &Values::futuresPassword, &Values::token}) {
        if (!(values.*value).empty())
            m_values.*value = values.*value;
    }
    if (!values.futuresPassword.empty())
        GetUserProfile().TradeLogin.FutOptPass = values.futuresPassword;
}

// Opens the login dialog with the user's ID from the link. He must still type his password.
void CLaunchCommands::LogIn(const Values& values)
{
    if (IsLoggedIn())
        return;
    Store(values);
    m_idForLogin = values.id;
    GetVelcMgr().GetHost().PostCommand(ManagerCommand::LogIn);
}

void CLaunchCommands::Reload(const Values& values)
{
    Store(values);
    TradeHub()->AskViewsToQuery();
}
