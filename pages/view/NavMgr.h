#pragma once

#include "pages/model/PageUrl.h"
#include "pages/view/PageChanges.h"

#include <deque>

// One visit in the history of a work-space. A copy of the page, as the user left it, goes into the store of temporary
// files.
class CNavRecord {
public:
    CNavRecord() = default;
    CNavRecord(const CNavRecord&) = delete;
    ~CNavRecord() { DropCopy(); }

    void KeepCopy(std::string_view pageFile);
    std::optional<std::string> LoadCopy() const;
    void DropCopy();

    CPageUrl url;
    CPageUrl urlToComeBack;    // opens the page with the symbols that it showed
    std::vector<int> partIds;  // numbers of the copy's pages, panes and tabs
    PageChanges changes;
    CString title;
    bool isHelp = false;
    bool isUnsaved = false;  // the copy has changes that are in no file

private:
    CString m_cacheKey;
    std::optional<std::string> m_copyInMemory;  // the copy, if the store of temporary files could not save it
};

// CNavMgr: the visits of one work-space. Offsets count from the current visit.
class CNavMgr {
public:
    static constexpr int CAPACITY = 100;
    static constexpr int LIST_LENGTH = 10;

    // AddVisit adds a new visit, which becomes the current one. Visits to which the user could go forward are removed,
    // except those with unsaved work.
    CNavRecord& AddVisit();
    CNavRecord* GetRecord(int offset = 0) const;  // null when there is no such visit
    void MoveBy(int offset) { m_current += offset; }
    void Remove(int offset);
    void DropCopies();  // removes the copies of pages that have a file, so that going back opens that file
    void OnPagesMoved(const Path& from, const Path& to);

    // Returns the titles of the visits before and after the current one, the nearest first.
    std::vector<CString> GetBackTitles() const { return GetTitles(-1); }
    std::vector<CString> GetForwardTitles() const { return GetTitles(1); }

    std::vector<const CNavRecord*> GetUnsavedVisits() const;  // all but the current visit
    std::optional<int> FindOffset(const CNavRecord* visit) const;

private:
    std::vector<CString> GetTitles(int direction) const;

    std::deque<std::unique_ptr<CNavRecord>> m_records;
    int m_current = -1;
};
