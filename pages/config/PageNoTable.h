#pragma once

#include "platform/core/Files.h"

#include <map>

// The numbers by which pages are opened: below 500 those of the menus, up to 999 the user's own.
// Where neither gives a number a page, a map of the configuration may.
class CPageNoTable {
public:
    struct Entry {
        CString url;
        CString title;
    };

    static constexpr int FIRST_USER_NUMBER = 500, LAST_NUMBER = 999;

    static bool IsMenuNumber(int number) { return number >= 0 && number < FIRST_USER_NUMBER; }
    static bool IsUserNumber(int number) { return number >= FIRST_USER_NUMBER && number <= LAST_NUMBER; }
    static bool IsReserved(int number);      // the number belongs to the trade reports
    static CString GetPageTitle(cstr path);  // the name of the page's file

    // The user's numbers, in PageNo.xml of a folder.
    bool Load(const Path& folder);
    bool Save() const;

    std::optional<Entry> GetEntry(int number) const;
    bool HasUserEntry(int number) const { return m_entries.contains(number); }
    int FindFreeNumber() const;  // -1: all are taken

    // Numbers outside their range are ignored; an empty address frees the number.
    void SetUserEntry(int number, cstr url);
    void SetMenuEntry(int number, Entry entry);
    void SetFallbackEntry(int number, Entry entry);
    void ClearMenuEntries();

    // Pages that the companion program shows in place of ours, by their address
    void SetCompanionPage(cstr url, cstr page) { m_companionPages[CompanionKeyOf(url)] = page; }
    CString LookupCompanionPage(cstr url) const;  // empty: none
    void ClearFallbackEntries() { m_fallbacks.clear(); }

private:
    static CString CompanionKeyOf(cstr url);

    std::map<int, Entry> m_entries;
    std::map<int, Entry> m_fallbacks;
    std::map<CString, CString> m_companionPages;
    Path m_file;
};

CPageNoTable& GetPageNoTable();
