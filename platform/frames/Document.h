#pragma once

#include "platform/core/String.h"
#include "platform/windows/CmdTarget.h"

#include <vector>

class CDocTemplate;
class CView;

// CDocument: the data that views show. Its template owns it. When its last view closes, the document closes, too,
// unless m_bAutoDelete is FALSE.
class CDocument : public CCmdTarget {
public:
    ~CDocument() override;

    const CString& GetTitle() const { return m_title; }
    virtual void SetTitle(cstr title);
    CDocTemplate* GetDocTemplate() const { return m_template; }

    void AddView(CView* view);
    void RemoveView(CView* view);
    CView* GetFirstView() const { return m_views.empty() ? nullptr : m_views.front(); }
    const std::vector<CView*>& GetViews() const { return m_views; }
    void UpdateFrameTitles();

    virtual BOOL OnOpenDocument(cstr path) = 0;
    // Called before the document closes, to ask the user about changes; FALSE keeps it open.
    virtual BOOL SaveModified() { return TRUE; }
    virtual void OnCloseDocument();  // destroys its frames and the document

    BOOL m_bAutoDelete = TRUE;

private:
    friend class CDocTemplate;

    CDocTemplate* m_template = nullptr;
    std::vector<CView*> m_views;
    CString m_title;
};
