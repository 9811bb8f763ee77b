/*
 * Tests URL macros, exchange rights, the temporary file store, recent symbols and the thread pool.
 * Several tests switch the user in the shared GetConfig(), so the order of the calls within them
 * matters.
 */
#include "app/RecentSymbols.h"
#include "app/TempFileStore.h"
#include "app/ThreadPool.h"
#include "app/UrlMacros.h"
#include "app/UserValues.h"
#include "app/settings/Config.h"
#include "modules/login/LoginInfo.h"
#include "platform/core/ScopeExit.h"
#include "tests/support/Testing.h"

#include <latch>
#include <sqlite3.h>

TEST_CASE("macros are replaced once, and unknown ones stay")
{
    CHECK(ExpandUrlMacros("page://[PELM.RCFILE]\\a?[PELM.SYMBOL];[PELM.SYMBOLUNEXCH]", "2330.TW|x")
          == "page://[PELM.RCFILE]\\a?2330.TW|x;2330");
    // The inserted symbol looks like a macro itself and must not be expanded again; the extra
    // bracket in front must not hide the real macro.
    CHECK(ExpandUrlMacros("[[PELM.SYMBOL]", "[PELM.NyDKEY]") == "[[PELM.NyDKEY]");
    CHECK(ExpandUrlMacros("[PELM.SYMBOL]") == "[PELM.SYMBOL]");
    CHECK(GetRcFileName("[PELM.RCFILE]\\個股分析") == "個股分析");
}

TEST_CASE("a stored address follows the data folder and the user")
{
    // Must be made before the data folder and the user change, since the test expands it under the
    // new ones.
    const CString stored = MacroizeUrl("page://" + (GetConfig().GetUserPageFolder() / "a.velp").string());
    const CFreshDataFolder moved;
    GetConfig().SetUserName("demo");
    CHECK(ExpandUrlMacros(stored) == "page://" + (moved / "User/demo/Page/a.velp").string());
    GetConfig().SetUserName("");
}

TEST_CASE("a substitute takes an exchange's right away, but gives that of US stocks")
{
    VELSSetUserInfo(LoginItem::Exchanges, "1,12,,7,10");
    VELSSetUserInfo(LoginItem::SubstituteExchange, "67", "7");
    VELSSetUserInfo(LoginItem::SubstituteExchange, "72", "12");
    LoadExchAuthSet();
    CHECK(IsExchAuthorized(1));
    CHECK(IsExchAuthorized(12));
    CHECK(!IsExchAuthorized(7));
    // Each substitute takes the place of its exchange, 72 for 12 and 67 for 7, and the empty entry
    // vanishes. Exchange 12 nevertheless stays authorized, while 7 does not.
    CHECK(GetUserValue("RTEXCHAUTH") == "1,72,67,10");
    CHECK(GetUserValue("REALTIMEEXCHAUTH") == "1,72");
}

TEST_CASE("temporary files keep any key and content, for one run")
{
    const CFreshDataFolder data;
    const CString key = "'; DROP TABLE tn_string_data; --";
    // The length is given because the content starts with a zero byte, which would otherwise end
    // the string at once.
    const std::string content("\0\1'\xFF", 4);
    {
        CTempFileStore store;
        REQUIRE(store.SaveFile(key, "old"));
        REQUIRE(store.SaveFile(key, content));
        REQUIRE(store.SaveFile("empty", ""));
        CHECK(store.LoadFile(key) == content);
        CHECK(store.LoadFile("empty") == "");
        store.DeleteFile("empty");
        // A deleted file gives no value, unlike the empty file above, which gives an empty string.
        CHECK(!store.LoadFile("empty"));
    }
    // The first store is gone at the end of the block, so this one stands for the next run and
    // must find nothing.
    CHECK(!CTempFileStore().LoadFile(key));
}

TEST_CASE("temporary files can be had while another program wants to read them")
{
    const CFreshDataFolder data;
    CTempFileStore store;
    REQUIRE(store.SaveFile("page", "old"));
    sqlite3* other = nullptr;
    sqlite3_open((GetConfig().GetConfigFolder() / "VelTempFileSQLiteTW.db").c_str(), &other);
    const ScopeExit close([&] { sqlite3_close(other); });
    // The first lock is an open read transaction, which lets others read but can block a writer;
    // the second shuts out readers and writers alike. Saving and loading must work under both.
    for (const char* lock : {"BEGIN; SELECT * FROM tn_string_data", "ROLLBACK; BEGIN EXCLUSIVE"}) {
        sqlite3_exec(other, lock, nullptr, nullptr, nullptr);
        CHECK(store.SaveFile("page", lock));
        CHECK(store.LoadFile("page") == lock);
    }
}

TEST_CASE("recent symbols move to the front and unknown ones are dropped at the next start")
{
    const CFreshDataFolder data;
    CRecentSymbolMgr recent;
    // The first and last ids differ only in case and count as one symbol, so 2330.TW ends up in
    // front of 2317.TW.
    for (const char* id : {"2330.tw", "GONE.TW", "2317.TW", "2330.TW"})
        recent.AddRecentSymbol(id);
    recent.LoadRecentSymbols([](cstr id) { return id != "GONE.TW"; });
    CHECK(Join(recent.GetSymbols(), ",") == "2330.TW,2317.TW");
}

TEST_CASE("recent symbols stay with the user who keeps his settings apart")
{
    const CFreshDataFolder data;
    const auto isKnown = [](cstr) { return true; };
    CRecentSymbolMgr recent;
    recent.AddRecentSymbol("2317.TW");
    for (const auto& [user, symbol] : {std::pair("demo", "2330.TW"), std::pair("demo2", "1504.TW")}) {
        GetConfig().SetUserName(user);
        recent.LoadRecentSymbols(isKnown);
        // Neither the symbol added without a user nor the one of the previous user may show up
        // here.
        CHECK(recent.GetSymbols().empty());
        recent.AddRecentSymbol(symbol);
    }
    GetConfig().SetUserName("");
    // Clears the list while no user is set, which must leave the stored list of "demo" intact.
    recent.ClearRecentSymbols();
    GetConfig().SetUserName("demo");
    recent.LoadRecentSymbols(isKnown);
    CHECK(Join(recent.GetSymbols(), ",") == "2330.TW");
}

TEST_CASE("a task that waits or fails does not hold up the next")
{
    // Counts the two waiting tasks and the test itself, so both threads of the pool must be
    // running at once. Had the exception cost a thread, the test would hang. The latch is declared
    // before the pool because the tasks refer to it.
    std::latch together(3);
    CThreadPool pool(2);
    pool.AddTask([] { throw std::runtime_error("failed"); });
    for (int i = 0; i < 2; ++i)
        pool.AddTask([&] { together.arrive_and_wait(); });
    together.arrive_and_wait();
}
