#include "simulator/content/ContentServer.h"
#include "simulator/content/downloads/DownloadShelf.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/support/Testing.h"

#include <httplib.h>

TEST_CASE("an offered installer is signed, and leaves its component below the data folder")
{
    const CFreshDataFolder folder;
    CEmbeddedServices services({.settings = "Speed = 0"});
    CDownloadShelf& shelf = services.Downloads();
    CHECK(shelf.Versions("host").empty());
    for (const char* refused : {"version", "version A/B 1.0", "version .. 1.0", "version TOOL 1.2;rm", "download cut"})
        CHECK_MESSAGE(services.Do(refused).starts_with("error"), refused);
    REQUIRE(services.Do("component tool 1.2") == "ok");

    httplib::Client client("http://" + services.ContentServer().Host());
    CHECK(client.Get("/download/TOOL-1.1.run")->status == 404);
    CHECK(CString(client.Get("/quorbit_pelm_aspx/kelowebInstallV2.aspx")->body).Contains("UnInstallKey=\"TOOL\""));
    const std::string file = client.Get("/download/TOOL-1.2.run")->body;
    CHECK(CFileKey::FromPublicPem(shelf.PublicKey())->VerifyFile(file) == FileLabel{"TOOL", "1.2"});

    const Path installer = folder / "tool.run";
    REQUIRE(WriteFileAtomically(installer, file));
    const CString call = fmt::format("sh '{0}/tool.run' '{0}' /nowhere", folder.GetPath().string());
    CHECK(std::system(call.c_str()) == 0);
    CHECK(CString(ReadFile(folder / "Components/TOOL/component.ini").value_or("")).Contains("DisplayVersion=1.2"));
}
