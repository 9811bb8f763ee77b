#pragma once

#include "pages/model/PageUrl.h"

#include <deque>

class CMultiPageData;

// One visit. A page is kept as it was left, in the store of temporary files.
class CNavRecord {
public:
    CNavRecord() = default;
    CNavRecord(const CNavRecord&) = delete;
    ~CNavRecord() { DropCopy(); }

    void KeepCopy(std::string_view pageFile);
    std::optional<std::string> LoadCopy() const;
    void DropCopy();

    CPageUrl url;
    CPageUrl urlToComeBack;                       // a page's address with the symbols that it showed
    std::shared_ptr<const CMultiPageData> found;  // the page as the user found it; null when nothing has changed since
    std::vector<int> partIds;                     // the part numbers of the copy
    CString title;
    int modifiedLevel = 0;
    int revision = 0;  // the revision of the file that the copy goes back to
    bool isHelp = false;
    bool isPartial = false;
    bool isUnsaved = false;  // the copy holds work that is in no file

private:
    CString m_cacheKey;
    std::optional<std::string> m_copyInMemory;  // the copy, when the store did not take it
};

// CNavMgr: the visits of one work-space. Offsets count from the current visit.
class CNavMgr {
public:
    static constexpr int CAPACITY = 100;
    static constexpr int LIST_LENGTH = 10;

    CNavRecord& AddVisit();                       // forgets the visits ahead, but none with unsaved work
    CNavRecord* GetRecord(int offset = 0) const;  // null outside
    void MoveBy(int offset) { m_current += offset; }
    void Remove(int offset);
    void DropCopies();  // a page that has a file is opened from it
    void OnPagesMoved(const Path& from, const Path& to);

    // The nearest first.
    std::vector<CString> GetBackTitles() const { return GetTitles(-1); }
    std::vector<CString> GetForwardTitles() const { return GetTitles(1); }

    std::vector<const CNavRecord*> GetUnsavedVisits() const;  // all but the current visit
    std::optional<int> FindOffset(const CNavRecord* visit) const;

private:
    std::vector<CString> GetTitles(int direction) const;

    std::deque<std::unique_ptr<CNavRecord>> m_records;
    int m_current = -1;
};
