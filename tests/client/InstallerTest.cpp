/*
 * Runs the words that an installer passes on the command line and reads back what they leave in
 * the settings, the list of components and the user's data folder. Reading the line and carrying
 * it out are separate steps, joined in `Run`. Within a test the runs share one data folder, so
 * later ones meet what earlier ones have left.
 */
#include "app/settings/AppIni.h"
#include "app/settings/Config.h"
#include "services/LoginServerList.h"
#include "start/CommandLine.h"
#include "tests/support/Testing.h"

namespace {

void Run(const std::vector<const char*>& arguments)
{
    const Result<CommandLine> line = CommandLine::Read(arguments);
    REQUIRE(line);
    // An installer's word must not be taken for a link to open.
    CHECK(line->link == "");
    ProcessInstallCommands(line->installOptions);
}

}  // namespace

TEST_CASE("an installer's words leave these values, and never overwrite servers that are there")
{
    // The order counts. "/commit x,y" must leave the a and b of the first case, and Attribute1 is
    // still its c after the third. There "s1,s2,s3?bk:2" gives s2 as Primary1, bk as Backup and 2
    // as the count.
    const struct {
        std::vector<const char*> arguments;
        std::vector<std::array<const char*, 3>> values;  // section, name and value of each setting
    } cases[] = {
        {{"/Commit", "a,b,c,d"},
         {{"Machine\\Vels", "Primary", "a"}, {"Machine\\Vels", "Backup", "b"}, {"Machine\\Vels", "Attribute2", "d"}}},
        {{"/commit", "x,y"}, {{"Machine\\Vels", "Primary", "a"}, {"Machine\\Vels", "Backup", "b"}}},
        {{"/SetMultiVels", "s1,s2,s3?bk:2"},
         {{"Machine\\Vels", "Primary1", "s2"},
          {"Machine\\Vels", "Attribute1", "c"},
          {"Machine\\Vels", "Backup", "bk"},
          {"Machine\\Vels", "PrimaryServerCnt", "2"}}},
        {{"-SetVels", "host/path"}, {{"Machine\\Vels", "Primary", "host/path"}, {"Machine\\Vels", "Backup", ""}}},
        {{"/SetConnLimit", "/SetTimeOut", "/SetEnableSelHost", "1"},
         {{"Internet Settings", "MaxConnectionsPerServer", "12"},
          {"Internet Settings", "KeepAliveTimeout", "120000"},
          {"Machine\\Vels", "EnableSelectHost", "1"}}},
        {{"/SetUser", "anna"}, {{"PELMKORVAN\\Vels", "UserAuto", "anna"}}},
    };
    const CFreshDataFolder folder;
    for (const auto& [arguments, values] : cases) {
        INFO(std::string(arguments.front()));
        Run(arguments);
        // The fallback "(none)" tells a missing value from an empty one, such as the Backup that
        // -SetVels leaves.
        for (const auto& [section, name, value] : values)
            CHECK(CRegConfig().Load(section, name, "(none)") == value);
    }
    // Loads the "host/path" set above as one server, the part after the slash being its path. The
    // old entries are gone afterwards.
    const CLoginInfo servers = CLoginInfo::Load(folder.GetPath());
    REQUIRE(servers.servers.size() == 1);
    CHECK(servers.servers[0].path == "path");
    CHECK(CRegConfig().GetNames("Machine\\Vels").empty());
}

TEST_CASE("an installer registers only what lies among the components, and takes over old watch lists once")
{
    const CFreshDataFolder folder;
    const std::string ini = "[Component]\nDisplayName=Tool\nDisplayVersion=1.2\nExecutable=start\n";
    // Both places get the same files, so only the folder can decide which one is registered.
    for (const char* place : {"Components/TOOL", "elsewhere"}) {
        REQUIRE(WriteFileAtomically(folder / place / "component.ini", ini));
        REQUIRE(WriteFileAtomically(folder / place / "start", "#!/bin/sh\n"));
        Run({"/Install", (folder / place / "component.ini").c_str()});
    }
    CHECK(CRegConfig("AppList").GetNames("") == std::vector<CString>{"PELMKORVAN", "TOOL"});
    CHECK(CRegConfig("AppList").Load("TOOL", "Version", "") == "1.2");

    // An old record is filled up with zero bytes to 56. The file holds the same stock twice, and
    // both must arrive, with .TW added.
    std::string record = "2330";
    record.resize(56, '\0');
    REQUIRE(WriteFileAtomically(folder / "old/config/elf/Selfboard3.cfg", record + record));
    GetAppIni().oldProgramFolder = (folder / "old").string();
    Run({"/TransUserList"});
    CHECK(
        CString(ReadFile(GetConfig().GetUserDataFolder() / "OldHVMList.xml").value_or("")).Contains("2330.TW,2330.TW"));
    // These settings are shared by the whole process, so the old folder would otherwise reach the
    // tests that follow.
    GetAppIni() = {};
}
