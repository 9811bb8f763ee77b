#pragma once

#include "platform/core/Files.h"

#include <map>

// The settings files of one user, in memory. Only known kinds of files are accepted, and none that is damaged.
class CSettingsArchive {
public:
    // Reads the settings files. Watch lists and alerts come from `personFolder`. Damaged files are left out.
    static Result<CSettingsArchive> Collect(const Path& userFolder, const Path& personFolder);
    const std::vector<CString>& GetLeftOut() const { return m_leftOut; }
    Result<> Save(const Path& file) const;

    // Refuses the whole file when anything in it is damaged or does not belong there.
    static Result<CSettingsArchive> Open(const Path& file);
    // Replaces all files or none. Files that are not in the archive stay as they are.
    Result<> Install(const Path& userFolder, const Path& personFolder) const;

    const Path& GetSourceFolder() const { return m_sourceFolder; }
    CString GetDigest() const;

private:
    Path m_sourceFolder;                     // the folder from which m_files were read
    std::map<CString, std::string> m_files;  // the files' bytes, by their path relative to m_sourceFolder
    std::vector<CString> m_leftOut;
};

// Undoes imports that were interrupted by a crash. Call this when the program starts, before it reads any settings.
void TakeBackBrokenImports(const Path& userRoot);
