#pragma once

#include "pages/model/PageFile.h"

// The file of a page: one object for all open copies of the page, and for those that the user can go back to. The
// drawings belong to the page: all copies show the same ones, saved or not, and any copy saves them. Symbols and
// settings are each copy's own, and meet in the file.
class CPageFile {
public:
    using DrawingsByTab = std::map<int, CString>;
    enum class Drawings { Save, Leave };

    static CPageFile& Of(cstr path);  // one object for a file, however its address is written
    static bool AreSame(cstr path, cstr other) { return KeyOf(path) == KeyOf(other); }
    static void OnMoved(cstr from, cstr to);
    static void ForgetAll();  // call it when other files lie in the folders

    // Reading and writing
    Result<LoadedPage> Open(CarriedLists lists);  // the drawings in the file count as saved from now on
    Result<LoadedPage> Read() const;              // changes nothing here: any question may ask it
    void OnWritten(const CMultiPageData& pages, Drawings drawings);
    void OnWriteFailed() { m_hasWriteFailed = true; }
    bool HasWriteFailed() const { return m_hasWriteFailed; }  // the last writing has failed
    void BeginRevision() { ++m_revision; }                    // the file has got new settings
    int GetRevision() const { return m_revision; }
    const std::vector<int>& GetPartIds() const { return m_partIds; }

    // Drawings
    bool HasUnsavedDrawings() const { return m_shown != m_stored; }
    bool TakeDrawings(const CMultiPageData& pages);  // takes the drawings that a copy shows; false: nothing new
    void DropUnsavedDrawings() { m_shown = m_stored; }
    void ForgetDrawings() { m_shown = m_stored = {}; }
    const DrawingsByTab& GetShownDrawings() const { return m_shown; }
    const DrawingsByTab& GetStoredDrawings() const { return m_stored; }
    // answers the tabs that have changed
    static std::vector<CPaneData*> Draw(const DrawingsByTab& drawings, const CMultiPageData& pages);

    // The user has been asked, and does not want the unsaved drawings.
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
