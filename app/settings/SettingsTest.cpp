#include "app/settings/AppIni.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "modules/utility/FileUtil.h"
#include "platform/settings/FileProblems.h"
#include "tests/support/Testing.h"

TEST_CASE("system parameters and colours come back as saved")
{
    const CFreshDataFolder data;
    CSysParam saved;
    CHECK(!saved.Load(data / "Data"));
    saved.GridLineType = CSysParam::GridLines::Upright;
    saved.SetHomePage(1, CSysParam::HOME_PAGE_CUSTOM, "漲$跌@page://a");
    saved.FieldColor[48][3] = RGB(1, 2, 3);
    saved.SingleBigTab = true;
    int notices = 0;
    saved.SetSavedNotice([&] { ++notices; });
    REQUIRE(saved.Save());
    CHECK(notices == 1);

    CSysParam loaded;
    REQUIRE(loaded.Load(data / "Data"));
    CHECK(loaded.GridLineType == CSysParam::GridLines::Upright);
    CHECK(loaded.GetHomePageUrl(0) == "");
    CHECK(loaded.GetHomePageUrl(1) == "漲$跌@page://a");
    CHECK(loaded.FieldColor == saved.FieldColor);
    CHECK(loaded.SingleBigTab);
}

TEST_CASE("the user's own start pages follow a data folder that was moved")
{
    const CFreshDataFolder data;
    CSysParam saved;
    saved.Load(data / "before/Data");
    saved.CustomPage0 = (data / "before/Page/own.velp").string();
    saved.SetHomePage(0, CSysParam::HOME_PAGE_CUSTOM, "own@page://" + saved.CustomPage0);
    REQUIRE(saved.Save());
    std::filesystem::rename(data / "before", data / "before2");

    CSysParam moved;
    REQUIRE(moved.Load(data / "before2/Data"));
    CHECK(moved.CustomPage0 == (data / "before2/Page/own.velp").string());
    CHECK(moved.GetHomePageUrl(0) == "own@page://" + moved.CustomPage0);
}

TEST_CASE("wild system parameters fall back, and a damaged file is kept")
{
    const CFreshDataFolder data;
    const CString endless(20'000, 'a');
    REQUIRE(WriteFileAtomically(data / "SysParam.xml",
                                "<SysParam DefaultFont='40' LastPage='1' Later='x' FieldColor='6,-1,-1,-1,1,-1,2' "
                                "UserFolder='a' CustomPage0='"
                                    + endless + "'/>"));
    CSysParam parameters;
    REQUIRE(parameters.Load(data.GetPath()));
    CHECK(parameters.DefaultFont == 0);
    CHECK(parameters.CustomPage0.empty());
    CHECK(parameters.UseLastPage);
    CHECK(parameters.FieldColor == UserColors{{2, {COLORREF(1), std::nullopt, COLORREF(2)}}});
    REQUIRE(parameters.Save());
    CHECK(CString(*ReadFile(data / "SysParam.xml")).Contains("Later"));
    CHECK(!CString(*ReadFile(data / "SysParam.xml")).Contains("FieldColor"));

    REQUIRE(WriteFileAtomically(data / "SysParam.xml", "<SysParam"));
    CHECK(!parameters.Reload());
    CHECK(!parameters.LastPage);
    CHECK(parameters.UseLastPage);
    CHECK(FileExists(TakeFileProblems().at(0).file));
}

TEST_CASE("switches that would stop the program keep their defaults")
{
    const CFreshDataFolder data;
    REQUIRE(WriteFileAtomically(data / "vel.ini", "[app]\nAddAP=7\nSystemTimeInterval=0\nLang=5\nShowSplash=0"));
    const AppIni ini = AppIni::Read(data / "vel.ini");
    CHECK(ini.extraFrames == 4);
    CHECK(ini.systemTimeIntervalMs == 200);
    CHECK(ini.lang == 0);
    CHECK(!ini.showSplash);
}

TEST_CASE("a user's name cannot lead out of the users' folder")
{
    CConfig config;
    config.SetUserName("../../etc");
    CHECK(IsInsideFolder(config.GetUserDataFolder(), config.GetUserRoot()));
}
