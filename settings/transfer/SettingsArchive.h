#pragma once

#include "platform/core/Files.h"

#include <map>

// The settings files of one user, in memory. It only ever holds files of the known kinds, each of them sound.
class CSettingsArchive {
public:
    // Watch lists and alerts lie in the person's folder, beside the user's or below it. Files that the program could
    // not read either are left out.
    static Result<CSettingsArchive> Collect(const Path& userFolder, const Path& personFolder);
    const std::vector<CString>& GetLeftOut() const { return m_leftOut; }
    Result<> Save(const Path& file) const;

    // Refuses the whole file when anything in it is damaged or does not belong there.
    static Result<CSettingsArchive> Open(const Path& file);
    // All or nothing. What the archive lacks stays as the user has it.
    Result<> Install(const Path& userFolder, const Path& personFolder) const;

    const Path& GetSourceFolder() const { return m_sourceFolder; }
    CString GetDigest() const;

private:
    Path m_sourceFolder;                     // the folder that m_files were collected from
    std::map<CString, std::string> m_files;  // by path below m_sourceFolder
    std::vector<CString> m_leftOut;
};

// Call this at the start, before anything is read: an import that a crash cut short has not happened.
void TakeBackBrokenImports(const Path& userRoot);
