#pragma once

#include "modules/lists/Title.h"
#include "platform/core/Files.h"

// The user's column sets, and the names of all quote fields. Sets that came with the program can be changed but not
// deleted. Returned pointers and references are valid until the next change.
class CVELTitleMgr {
public:
    static constexpr const char* DEFAULT_TITLE_ID = "_1";

    // Init reads the user's column sets from his folder. It is called again after each login, because the folder may be
    // another one.
    void Init(const Path& userDataFolder);
    void Update();  // reads the column sets again, without telling the panes

    const std::vector<CVELTitle>& GetTitleList() const { return m_titles; }  // in the user's order
    int GetCount() const { return static_cast<int>(m_titles.size()); }
    const CVELTitle* GetTitle(int index) const;
    const CVELTitle* GetTitle(cstr id) const;
    const CVELTitle* GetDefault() const { return GetTitle(DEFAULT_TITLE_ID); }  // null only before Init

    // Changes the column sets. Every change is written at once.
    // AddTitles adds imported column sets, whose IDs must be new. Fails, and adds none, when there would be more than
    // ImportLimits.h allows.
    Result<> AddTitles(std::vector<CVELTitle> titles);
    void SetTitle(const CVELTitle& title);  // replaces the column set with the same ID, or adds `title`
    void SetTitleList(std::vector<CVELTitle> titles);
    // Call AnnounceChange after editing, to tell all panes that column sets have changed.
    static void AnnounceChange();

    // Fields are numbered from 1 to this count; those that no column can show have no name.
    static int GetFieldCount();
    static CString GetFieldName(int field);
    static std::vector<int> GetNamedFields();

    const Path& GetFolder() const { return m_folder; }

private:
    Path File() const { return m_folder / "TitleList.xml"; }
    void AddMissingSystemTitles();
    void Store();

    Path m_folder;
    std::vector<CVELTitle> m_titles;
    bool m_isUnsaved = false;  // true: the last edit is not in the file, so reading the file again would lose it
};
