#pragma once

#include "platform/core/String.h"
#include "platform/windows/CmdTarget.h"

#include <vector>

class CDocTemplate;
class CView;

// What views show. Its template owns it; it goes with its last view unless m_bAutoDelete is off.
class CDocument : public CCmdTarget {
public:
    ~CDocument() override;

    const CString& GetTitle() const { return m_title; }
    virtual void SetTitle(cstr title);
    const CString& GetPathName() const { return m_pathName; }
    virtual void SetPathName(cstr path, BOOL addToRecent = TRUE);  // the base titles the document by the file's name
    CDocTemplate* GetDocTemplate() const { return m_template; }
    virtual BOOL IsModified() { return m_modified; }
    virtual void SetModifiedFlag(BOOL modified = TRUE) { m_modified = modified; }

    void AddView(CView* view);
    void RemoveView(CView* view);
    CView* GetFirstView() const { return m_views.empty() ? nullptr : m_views.front(); }
    const std::vector<CView*>& GetViews() const { return m_views; }
    void UpdateAllViews(CView* sender, LPARAM hint = 0);
    void UpdateFrameTitles();

    virtual BOOL OnNewDocument();  // the base empties the document and forgets its path
    virtual BOOL OnOpenDocument(cstr path) = 0;
    virtual void DeleteContents() {}
    virtual BOOL SaveModified() { return TRUE; }  // before it closes: the moment to ask the user; FALSE keeps it open
    virtual void OnCloseDocument();               // destroys its frames and the document

    BOOL m_bAutoDelete = TRUE;

private:
    friend class CDocTemplate;

    CDocTemplate* m_template = nullptr;
    std::vector<CView*> m_views;
    CString m_title, m_pathName;
    bool m_modified = false;
};
