/*
 * Signs a small script with freshly made keys, and checks that VerifyDownload and StartInstaller
 * judge each variant of it alike, and that only the sound one becomes executable. A table holds
 * the ways in which a file can be wrong. After it comes a package, which must be copied without
 * its signature.
 */
#include "web/download/VerifyDownload.h"
#include "tests/support/folder/FreshDataFolder.h"

#include <doctest/doctest.h>

TEST_CASE("only what a trusted key has signed as that version of that component is let through")
{
    const CFreshDataFolder folder;
    const CFileKey key = CFileKey::Make().value(), foreignKey = CFileKey::Make().value();
    const CTrustedKeys trusted({CFileKey::FromPublicPem(key.ToPublicPem()).value()});
    const std::string content = "#!/bin/sh\nexit 0\n";
    const std::string good = key.SignFile(content, {"TOOL", "1.2"});
    std::string spoilt = good, relabelled = good;
    // Turns "#!/bin/sh" into "#!/cin/sh": a single changed bit must be enough.
    spoilt[3] ^= 1;
    // The label stands in the file as text, and the new one is just as long. Its case asks for
    // 1.3, so comparing labels would let it through; only the signature shows the change.
    relabelled.replace(relabelled.find("TOOL,1.2"), 8, "TOOL,1.3");

    // "an older version" and "another component" have a valid signature of the trusted key, and
    // are refused for their label alone.
    const std::tuple<const char*, std::string, FileLabel, bool> cases[] = {
        {"as it was signed", good, {"TOOL", "1.2"}, true},
        {"one byte changed", spoilt, {"TOOL", "1.2"}, false},
        {"unsigned", content, {"TOOL", "1.2"}, false},
        {"shorter than a signature", "#!", {"TOOL", "1.2"}, false},
        {"signed by somebody else", foreignKey.SignFile(content, {"TOOL", "1.2"}), {"TOOL", "1.2"}, false},
        {"an older version", key.SignFile(content, {"TOOL", "1.1"}), {"TOOL", "1.2"}, false},
        {"another component", key.SignFile(content, {"OTHER", "1.2"}), {"TOOL", "1.2"}, false},
        {"with another label", relabelled, {"TOOL", "1.3"}, false},
        {"something behind the signature", good + "x", {"TOOL", "1.2"}, false},
    };
    const Path file = DataFolder() / "Download/tool.run";
    for (const auto& [what, bytes, label, isSound] : cases) {
        INFO(std::string(what));
        // The first case leaves the file executable. The write must give it new rights, or the
        // check of mayRun would fail in the next case.
        REQUIRE(WriteFileAtomically(file, bytes));
        const Result<std::string> verified = VerifyDownload(file, label, trusted);
        CHECK(verified.has_value() == isSound);
        CHECK(verified.value_or("") == (isSound ? content : ""));
        CHECK(StartInstaller(file, label, trusted).has_value() == isSound);
        const bool mayRun = (std::filesystem::status(file).permissions() & std::filesystem::perms::owner_exec)
                            != std::filesystem::perms::none;
        CHECK(mayRun == isSound);
    }

    // The system's installer would not accept a package with our signature, so it gets one without.
    const Path package = DataFolder() / "Download/tool.deb";
    REQUIRE(WriteFileAtomically(package, good));
    // The package is signed as 1.2, so asking for 1.1 must fail before a copy is made.
    CHECK_FALSE(StartInstaller(package, {"TOOL", "1.1"}, trusted));
    CHECK_FALSE(FileExists(DataFolder() / "Download/package/tool.deb"));
    // opens the package, but can't start an installer, because the test has no desktop
    std::ignore = StartInstaller(package, {"TOOL", "1.2"}, trusted);
    CHECK(ReadFile(DataFolder() / "Download/package/tool.deb").value_or("") == content);

    CHECK_FALSE(VerifyDownload(file, {"TOOL", "1.2"}));  // the key of this signature is not trusted here
}
