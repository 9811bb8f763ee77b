/*
 * Finds an installed component by its key: FolderOf turns the key into a folder, and Read takes
 * the description from the file in it. Nothing is returned if the key is not a plain file name or
 * the file cannot be read.
 */
#include "settings/updates/Components.h"

#include "modules/utility/FileUtil.h"
#include "platform/settings/IniFile.h"

namespace {

constexpr std::size_t MOST_INI_BYTES = 1 << 16;
constexpr const char* SECTION = "Component";

}  // namespace

Path InstalledComponent::FolderOf(cstr key)
{
    return IsPlainFileName(key) ? DataFolder() / "Components" / key.c_str() : Path();
}

std::optional<InstalledComponent> InstalledComponent::Find(cstr key)
{
    const Path folder = FolderOf(key);
    return folder.empty() ? std::nullopt : Read(folder / "component.ini");
}

std::optional<InstalledComponent> InstalledComponent::Read(const Path& iniFile)
{
    const Result<std::string> bytes = ReadFile(iniFile, MOST_INI_BYTES);
    if (!bytes)
        return std::nullopt;
    const CIniFile ini(*bytes);
    const Path folder = iniFile.parent_path();
    const auto ownFile = [&](const char* entry) {
        const CString name = ini.GetString(SECTION, entry);
        const Path file = folder / name.c_str();
        // An entry must be a bare file name. Otherwise the path stays empty, but the component
        // still counts as installed.
        return IsPlainFileName(name) && FileExists(file) && IsInsideFolder(file, folder) ? file : Path();
    };
    // Without a "DisplayName", the folder's name serves as the name.
    return InstalledComponent{folder,
                              ini.GetString(SECTION, "DisplayName", folder.filename().string()),
                              ini.GetString(SECTION, "DisplayVersion"),
                              ini.GetString(SECTION, "Lang"),
                              ownFile("UninstallString"),
                              ownFile("Executable")};
}
