#include "app/settings/Config.h"
#include "platform/settings/FileProblems.h"
#include "services/accounts/AccountMgr.h"
#include "services/accounts/TradeSvcAccount.h"
#include "tests/support/Testing.h"

namespace {

Path OnlyFileIn(const Path& folder)
{
    return std::filesystem::directory_iterator(folder)->path();
}

}  // namespace

TEST_CASE("further IDs come back from their file; a damaged one is kept aside")
{
    const CFreshDataFolder data;
    CAccountMgr accounts;
    CHECK(!accounts.Load("A1"));
    accounts.AddUIDItem("B2", "it's <secret>");
    accounts.AddUIDItem("b2", "");
    accounts.SetDefAccount("S", "SIM0-0000002");
    REQUIRE(accounts.SaveFile());

    CHECK(!accounts.Load("somebody else"));
    REQUIRE(accounts.Load("A1"));
    CHECK(accounts.GetFileError() == 0);
    CHECK(accounts.GetUIDPassword("B2") == "it's <secret>");
    CHECK(accounts.GetDefAccount("S") == "SIM0-0000002");

    REQUIRE(WriteFileAtomically(OnlyFileIn(GetConfig().GetUserRoot() / "Data"), "noise"));
    CHECK(!accounts.Load("A1"));
    const std::vector<FileProblem> problems = TakeFileProblems();
    REQUIRE(problems.size() == 1);
    CHECK(*ReadFile(problems[0].file) == "noise");
}

TEST_CASE("IDs from a plain file stay untrusted, however often they are saved, until the user has verified them")
{
    const CFreshDataFolder data;
    const Path plain = GetConfig().GetUserRoot() / "Data" / "A1-AccountMgr.xml";
    REQUIRE(WriteFileAtomically(plain, "<Data><UIDs><UID ID='A1'/><UID ID='B2' PWD='cHc='/></UIDs></Data>"));
    CAccountMgr accounts;
    for (int run = 0; run < 2; ++run) {
        REQUIRE(accounts.Load("A1"));
        CHECK(!FileExists(plain));
        CHECK(accounts.GetUIDPassword("B2") == "pw");
        CHECK(accounts.GetFileError() == CAccountMgr::IDS_VERIFY_ACCOUNTS);
        REQUIRE(accounts.SaveFile());
    }
    accounts.SetVerified();
    REQUIRE((accounts.SaveFile() && accounts.Load("A1")));
    CHECK(accounts.GetFileError() == 0);
}

TEST_CASE("the last further ID that was deleted does not come back")
{
    const CFreshDataFolder data;
    const auto loggedIn = [] {
        CTradeSvcAccount service("KORVAN");
        service.SetMainUID("A1");
        service.AddUserAcc("A1", "A1");
        service.LoadUIDFile();
        return service;
    };
    CTradeSvcAccount first = loggedIn();
    first.AddUserAcc("B2", "B2-name");
    REQUIRE(first.SaveUIDFile());

    CTradeSvcAccount second = loggedIn();
    REQUIRE(second.GetUsers().size() == 2);
    second.RemoveUserAcc("B2");
    REQUIRE(second.SaveUIDFile());
    CHECK(loggedIn().GetUsers().size() == 1);
}
