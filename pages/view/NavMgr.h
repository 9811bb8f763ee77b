#pragma once

#include "pages/model/PageUrl.h"
#include "pages/view/PageChanges.h"
#include "platform/settings/CrashNote.h"

#include <deque>

class CChildViewWnd;
class CWnd;

// CKeptPage: a file with unsaved work, which only a program that dies leaves behind. The next start finds it by its
// note.
class CKeptPage {
public:
    CKeptPage(const Path& file, cstr subjectOfNote)
        : m_file(file)
        , m_note(subjectOfNote, file.string())
    {
    }
    CKeptPage(const CKeptPage&) = delete;
    ~CKeptPage();

    const Path& GetFile() const { return m_file; }

private:
    const Path m_file;
    const CCrashNote m_note;
};

// CNavRecord: one step in the history of a work-space, with a copy of the page as the user has left it.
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
    std::vector<int> partIds;  // the numbers of the copy's pages, panes and tabs, as GetPartIds returns them
    PageChanges changes;
    CString title;
    bool isHelp = false;
    bool isUnsaved = false;           // the user's changes on this page are only in the copy, and in no file
    std::unique_ptr<CKeptPage> kept;  // copy of unsaved changes on the disk, in case the program dies
    // The windows that go on unseen, as the user has left them, by the numbers of their tabs. A pane of this visit
    // takes its own when the user comes back.
    std::map<int, std::shared_ptr<CWnd>> leftWindows;
    std::shared_ptr<CChildViewWnd> leftRoot;  // the website that filled the work-space and goes on unseen; may be null

private:
    CString m_cacheKey;
    std::optional<std::string> m_copyInMemory;  // the copy, if the store of temporary files could not save it
};

// CNavMgr: the visits of one work-space. Offsets count from the current visit.
class CNavMgr {
public:
    static constexpr int CAPACITY = 100;
    static constexpr int LIST_LENGTH = 10;

    CNavRecord& AddVisit();  // adds the page that the user opens now, after RemoveNext
    void RemoveNext();       // removes the pages to which he could go forward, except those with unsaved work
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
