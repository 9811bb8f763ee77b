#pragma once

#include "pages/model/PageFile.h"

// CPageFile: what all open copies of a page share: the file, and the drawings, which all copies show and save together.
// Symbols and settings belong to each copy.
class CPageFile {
public:
    using DrawingsByTab = std::map<int, CString>;
    enum class Drawings { Save, Leave };

    static CPageFile& Of(cstr path);  // returns the object for a page file, the same one for all spellings of its path
    static bool AreSame(cstr path, cstr other) { return KeyOf(path) == KeyOf(other); }
    static void OnMoved(cstr from, cstr to);
    static void ForgetAll();  // removes all CPageFile objects, after the files in the page folders were replaced

    // Reading and writing
    Result<LoadedPage> Open(CarriedLists lists);  // reads the page, whose drawings then count as saved
    Result<LoadedPage> Read() const;              // reads the page without changing anything in this object
    void OnWritten(const CMultiPageData& pages, Drawings drawings);
    void OnWriteFailed() { m_hasWriteFailed = true; }
    bool HasWriteFailed() const { return m_hasWriteFailed; }  // true when the last attempt to save failed
    // called when new settings are written to the file: all open copies are then outdated
    void BeginRevision() { ++m_revision; }
    int GetRevision() const { return m_revision; }
    const std::vector<int>& GetPartIds() const { return m_partIds; }

    // Drawings
    bool HasUnsavedDrawings() const { return m_shown != m_stored; }
    // takes over the drawings in `pages`, an open copy of the page; false when none have changed
    bool TakeDrawings(const CMultiPageData& pages);
    void DropUnsavedDrawings() { m_shown = m_stored; }
    void ForgetDrawings() { m_shown = m_stored = {}; }
    const DrawingsByTab& GetShownDrawings() const { return m_shown; }
    const DrawingsByTab& GetStoredDrawings() const { return m_stored; }
    // Puts the drawings into `pages`, and returns the tabs in which they have changed.
    static std::vector<CPaneData*> Draw(const DrawingsByTab& drawings, const CMultiPageData& pages);

    // true: the user was asked about the unsaved drawings, and does not want to save them
    void RefuseDrawings(bool areRefused) { m_areRefused = areRefused; }
    bool AreDrawingsRefused() const { return m_areRefused; }
    static void ForgetRefusals();
    static void DropAllUnsavedDrawings();

private:
    static std::map<CString, CPageFile>& All();
    static CString KeyOf(cstr path);
    void Note(const CMultiPageData& pages);

    CString m_path;
    int m_revision = 0;
    std::vector<int> m_partIds;
    DrawingsByTab m_stored, m_shown;
    bool m_areRefused = false;
    bool m_hasWriteFailed = false;
};
