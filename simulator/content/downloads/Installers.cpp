#include "simulator/content/downloads/Installers.h"

#include "platform/core/Files.h"

#include <numeric>

namespace {

constexpr std::size_t BLOCK = 512;

// Makes the header of a file in an archive of the ustar format. Its numbers are octal texts.
std::string HeaderOf(const ArchivedFile& file)
{
    std::string header(BLOCK, '\0');
    const auto put = [&](std::size_t at, std::string_view text) { text.copy(&header[at], text.size()); };
    put(0, file.name.Left(99));
    put(100, fmt::format("{:07o}", file.mode));
    put(108, "0000000");  // number of the file's owner; 0: the user who unpacks the archive
    put(116, "0000000");
    put(124, fmt::format("{:011o}", file.content.size()));
    put(136, "00000000000");
    put(148, "        ");  // blanks stand in for the checksum while it is calculated
    put(156, "0");
    put(257, "ustar");
    put(263, "00");
    const unsigned sum = std::accumulate(header.begin(), header.end(), 0U, [](unsigned total, char byte) {
        return total + static_cast<unsigned char>(byte);
    });
    put(148, fmt::format("{:06o}", sum) + '\0');
    return header;
}

// Appends an archive to the script, and writes into the script where it begins, always with six digits.
std::string WithArchive(std::string_view script, const std::vector<ArchivedFile>& files)
{
    std::string text(script);
    const std::string mark = "@@@@@@";
    text.replace(text.find(mark), mark.size(), fmt::format("{:06}", text.size() + 1));
    return text + MakeArchive(files);
}

std::string ComponentIni(cstr key, cstr version)
{
    return fmt::format("[Component]\nDisplayName={0}\nDisplayVersion={1}\nUninstallString=uninstall\nExecutable=start\n"
                       "Lang=TW\n",
                       key, version);
}

constexpr const char* unpack = R"(#!/bin/sh
# Called with the data folder and the program's.
set -eu
target="$1/Components/{}"
mkdir -p "$target"
tail -c +@@@@@@ "$0" | tar -x -C "$target" -f -
{}exit 0
)";

constexpr const char* uninstall = R"(#!/bin/sh
set -eu
folder=$(dirname "$0")
rm -f "$folder/start" "$folder/component.ini" "$folder/uninstall"
rmdir "$folder" 2>/dev/null || true
)";

constexpr const char* start = R"(#!/bin/sh
date > "$(dirname "$0")/last-start"
)";

}  // namespace

std::string MakeArchive(const std::vector<ArchivedFile>& files)
{
    std::string archive;
    for (const ArchivedFile& file : files) {
        archive += HeaderOf(file) + file.content;
        archive.resize((archive.size() + BLOCK - 1) / BLOCK * BLOCK, '\0');
    }
    return archive + std::string(2 * BLOCK, '\0');
}

std::string MakeComponentInstaller(cstr key, cstr version)
{
    // The script registers the component with "/Install". A client that is running does this by itself, so a failure
    // does not matter.
    constexpr const char* enter = R"("$2/pelmkorvan" --data "$1" /Install "$target/component.ini" 2>/dev/null || true
)";
    return WithArchive(
        fmt::format(fmt::runtime(unpack), key, enter),
        {{"component.ini", 0600, ComponentIni(key, version)}, {"uninstall", 0700, uninstall}, {"start", 0700, start}});
}

std::string MakePackage(cstr key, cstr version)
{
    const CString control = fmt::format("Package: {}\nVersion: {}\nArchitecture: all\nMaintainer: Embedded services "
                                        "<services@localhost>\nDescription: a component to try updates with\n",
                                        ToLower(key), version);
    const std::pair<const char*, std::string> parts[] = {
        {"debian-binary", "2.0\n"},
        {"control.tar", MakeArchive({{"./control", 0644, control}})},
        {"data.tar", MakeArchive({{fmt::format("./usr/share/doc/{}/README", ToLower(key)), 0644, key + "\n"}})}};
    std::string package = "!<arch>\n";
    for (const auto& [name, content] : parts) {
        package += fmt::format("{:<16}{:<12}{:<6}{:<6}{:<8}{:<10}`\n", name, 0, 0, 0, 100644, content.size()) + content;
        package.resize((package.size() + 1) / 2 * 2, '\n');
    }
    return package;
}

std::string MakeCompanionInstaller(cstr key, cstr version)
{
    // Adds the line "FullPath", by which the client finds the companion. Only the installer knows the folder.
    constexpr const char* notePlace = R"(printf 'FullPath=%s\n' "$target/pelmus" >> "$target/component.ini"
)";
    const CString texts = "resources/velVersion.zh-TW.res";
    const Result<std::string> program = ReadFile(ProgramFolder() / "pelmus");
    const Result<std::string> resources = ReadFile(ProgramFolder() / texts.c_str());
    if (!program || !resources)
        return {};
    return WithArchive(fmt::format(fmt::runtime(unpack), key, notePlace),
                       {{"component.ini", 0600, ComponentIni(key, version)},
                        {"uninstall", 0700, uninstall},
                        {"pelmus", 0700, *program},
                        {texts, 0600, *resources}});
}

std::string MakeProgramInstaller(cstr key, cstr version)
{
    constexpr const char* keepBooks = R"("$2/pelmkorvan" --data "$1" /AddPrevVerToHist /UpdateSysPage
rm -f "$0"
)";
    return WithArchive(fmt::format(fmt::runtime(unpack), key, keepBooks),
                       {{"component.ini", 0600, ComponentIni(key, version)}});
}
