#pragma once

#include "platform/core/Files.h"

#include <map>

// The numbers by which pages are opened: 0 to 499 belong to the menus, 500 to 999 to the user. Other pages get their
// numbers from the maps of the menu configuration.
class CPageNoTable {
public:
    struct Entry {
        CString url;
        CString title;
    };

    static constexpr int FIRST_USER_NUMBER = 500, LAST_NUMBER = 999;

    static bool IsMenuNumber(int number) { return number >= 0 && number < FIRST_USER_NUMBER; }
    static bool IsUserNumber(int number) { return number >= FIRST_USER_NUMBER && number <= LAST_NUMBER; }
    // true for the numbers of reports, such as 981, which cannot be given to pages
    static bool IsReserved(int number);
    static CString GetPageTitle(cstr path);  // the name of the page's file

    // Reads the user's numbers from PageNo.xml in `folder`, into which Save writes them.
    bool Load(const Path& folder);
    bool Save() const;

    std::optional<Entry> GetEntry(int number) const;
    bool HasUserEntry(int number) const { return m_entries.contains(number); }
    int FindFreeNumber() const;  // returns a number that opens no page yet; -1 when all are taken

    // Gives the page at `url` a number, or frees the number if `url` is empty. Numbers outside the user's range are
    // ignored.
    void SetUserEntry(int number, cstr url);
    void SetMenuEntry(int number, Entry entry);
    void SetFallbackEntry(int number, Entry entry);
    void ClearMenuEntries();

    // Stores that the companion program has the page `page` for what our page at `url` shows.
    void SetCompanionPage(cstr url, cstr page) { m_companionPages[CompanionKeyOf(url)] = page; }
    // Returns the companion program's page for `url`; empty when it has none.
    CString LookupCompanionPage(cstr url) const;
    void ClearFallbackEntries() { m_fallbacks.clear(); }

private:
    static CString CompanionKeyOf(cstr url);

    std::map<int, Entry> m_entries;
    std::map<int, Entry> m_fallbacks;
    std::map<CString, CString> m_companionPages;
    Path m_file;
};

CPageNoTable& GetPageNoTable();
