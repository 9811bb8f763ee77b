/*
 * Tests the exchange between the client and its helper programs. Say plays the companion and sends
 * messages to the client by name, while CListener takes the companion's own name and records the
 * actions the client sends. For programs that are started, InstallProgram puts a shell script in
 * their place, which writes down the input it was given.
 */
#include "app/OrderEntryInterface.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/ManagerCommands.h"
#include "app/settings/VersionInfo.h"
#include "modules/login/LoginInfo.h"
#include "modules/records/StockKey.h"
#include "platform/menus/Menu.h"
#include "platform/system/MessageSocket.h"
#include "protocol/companion/CompanionMessage.h"
#include "services/Session.h"
#include "settings/companion/KeloUSNamedPipeMgr.h"
#include "settings/updates/AppMenuMap.h"
#include "settings/updates/Components.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/frame/TradeDesk.h"

namespace {

void Say(const char* action, std::map<CString, CString> params, cstr token)
{
    CompanionMessage message{action, std::move(params)};
    // The token goes in last and replaces one that the caller may have put among the parameters.
    message.params[Companion::TOKEN] = token;
    REQUIRE(SendMessageToName(Companion::NameOfClient(APPID), message.ToText(CompanionMessage::Sender::Companion)));
}

// CListener: takes the place of the companion program, and notes what the client sends.
struct CListener {
    CListener()
    {
        m_receiver.Start([&](CString text) {
            if (const auto message = CompanionMessage::Read(CompanionMessage::Sender::Client, text))
                m_heard.With([&](auto& actions) { actions.push_back(message->action); });
        });
    }

    // Declared before the receiver, whose callback writes into it: members are destroyed in
    // reverse, so the receiver is gone before the list is.
    Guarded<std::vector<CString>> m_heard;
    CMessageReceiver m_receiver{Companion::NameOfCompanion()};
};

// Installs a program that writes its input into a file. Returns the path of that file.
Path InstallProgram(cstr key)
{
    const Path program = InstalledComponent::FolderOf(key) / "start";
    const Path told = DataFolder() / (key + ".txt").c_str();
    // The script writes to a .new file and renames it when its input has ended. The file told
    // therefore appears only when complete, and the tests can read it as soon as it exists.
    REQUIRE(WriteFileAtomically(program, "#!/bin/sh\ncat >'" + told.string() + ".new'\nmv '" + told.string() + ".new' '"
                                             + told.string() + "'\n"));
    std::filesystem::permissions(program, std::filesystem::perms::owner_all);
    // The component is described as an installed one, with the script as its executable, so the
    // client starts it in the way it starts a real one.
    REQUIRE(WriteFileAtomically(program.parent_path() / "component.ini",
                                "[Component]\nDisplayName=Tool\nDisplayVersion=1.2\nExecutable=start\nFullPath="
                                    + program.string()));
    return told;
}

}  // namespace

TEST_CASE("the companion fills an order form with the key of this login only, and ends with the login")
{
    const CFreshDataFolder data;
    const CTestClient client;
    const CListener companion;
    const CString key = VELSGetUserInfo(LoginItem::DataKey);
    const auto showsPrice = [&] { return ShowsText(client.Frame(), "611.5"); };

    // None of these three may fill the form: the first has a wrong key, the second gives the side
    // as a letter, the third names an unknown action. The price is the same as in the valid
    // message, so any effect would show.
    Say("quote2trade", {{"symbolid", "2330.TW"}, {"bs", "66"}, {"price", "611.5"}}, "wrong");
    Say("quote2trade", {{"symbolid", "2330.TW"}, {"bs", "S"}, {"price", "611.5"}}, key);
    Say("nothing", {}, key);
    PumpMessages();
    CHECK_FALSE(showsPrice());
    Say("quote2trade", {{"symbolid", "2330.TW"}, {"bs", "66"}, {"price", "611.5"}}, key);
    CHECK(PumpUntil(showsPrice));
    // Filling the form must not send an order; that is left to the user.
    CHECK(CountOrdersAtBroker() == 0);

    Logout();
    // Compares the whole list, so the client must have sent this one action and nothing else.
    CHECK(PumpUntil([&] { return companion.m_heard.Get() == std::vector<CString>{"closekelous"}; }));
}

// The companion must end: it holds the key of the old login, and would not work for the next user.
TEST_CASE("the companion ends with the program")
{
    const CFreshDataFolder data;
    // Held by pointer so that the client can end while the listener, created after it, still hears
    // the farewell.
    auto client = std::make_unique<CTestClient>();
    const CListener companion;
    client.reset();
    CHECK(PumpUntil([&] { return companion.m_heard.Get() == std::vector<CString>{"closekelous"}; }));
}

TEST_CASE("the menu of a share without live quotes starts the companion with its chart")
{
    const CFreshDataFolder data;
    const CTestClient client;
    const Path told = InstallProgram(Companion::KEY);
    LogInAs("us");
    CMenu menu;
    CStockKey symbol;
    REQUIRE(symbol.Setup("AAPL.US"));
    client.Frame().AppendSymbolMenu(menu, &symbol);
    // The entry must be in the menu of this symbol before its command is run, as the command alone
    // would not prove that the user can reach it.
    REQUIRE(menu.FindItem(FrameCommand::CompanionTechnical));
    client.Command(FrameCommand::CompanionTechnical);
    REQUIRE(PumpUntil([&] { return FileExists(told); }));
    // The script noted its input, so this shows that the companion is told which chart to open,
    // not only that it was started.
    CHECK(CString(*ReadFile(told)).Contains("execk?AAPL.US"));
}

TEST_CASE("another program of the family starts from the menu of applications")
{
    const CFreshDataFolder data;
    // The program is installed and registered before the client starts, so that the client can
    // find it from the beginning.
    const Path told = InstallProgram("TOOL");
    REQUIRE(RegisterComponent("TOOL"));
    const CTestClient client;
    CAppMenuMap programs;
    REQUIRE(programs.LoadFromRegistry(CRegConfig("AppList")));
    // The command number is looked up by key in the application list, rather than fixed here.
    client.Command(programs.FindByKey("TOOL")->commandId);
    CHECK(PumpUntil([&] { return FileExists(told); }));
}
