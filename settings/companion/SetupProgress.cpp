/*
 * Keeps the installation's progress as one word in an ini file in the data folder, so that it
 * outlasts the process. A word that is missing or unknown loads as NoFile.
 */
#include "settings/companion/SetupProgress.h"

#include "platform/core/Files.h"
#include "platform/settings/FileProblems.h"
#include "platform/settings/IniFile.h"

namespace {

constexpr const char* SECTION = "KeloUS_Setup";
constexpr const char* NAME = "Progress";
// The index is the value of SetupProgress, so this order must match the enum: "Setup" is at 3, as
// is SetupProgress::Setup.
constexpr const char* words[] = {"NoFile", "Begin", "Download", "Setup", "End"};

Path StatusFile()
{
    return DataFolder() / "SetupStatus.ini";
}

}  // namespace

SetupProgress LoadSetupProgress()
{
    const CString word = CIniFile(ReadFile(StatusFile()).value_or({})).GetString(SECTION, NAME);
    const auto found = std::ranges::find_if(words, [&](const char* known) { return EqualsNoCase(word, known); });
    return found == std::end(words) ? SetupProgress::NoFile : static_cast<SetupProgress>(found - words);
}

void SaveSetupProgress(SetupProgress progress)
{
    CIniFile ini;
    ini.GetSections()[SECTION][NAME] = words[static_cast<int>(progress)];
    WriteFileOrReport(StatusFile(), ini.ToText());
}
