#pragma once

#include "platform/frames/Document.h"
#include "platform/frames/FrameWnd.h"

// DocumentClasses: the three classes that a template puts together.
struct DocumentClasses {
    template <class Document, class Frame, class View>
    static DocumentClasses Of()
    {
        return {[] { return std::make_unique<Document>(); }, [] { return std::make_unique<Frame>(); },
                [] { return std::make_unique<View>(); }};
    }

    std::function<std::unique_ptr<CDocument>()> makeDocument;
    std::function<std::unique_ptr<CFrameWnd>()> makeFrame;
    std::function<std::unique_ptr<CView>()> makeView;
};

// Makes documents of one kind, each with a frame and a view, and owns them.
class CDocTemplate {
public:
    CDocTemplate(UINT resourceId, DocumentClasses classes);
    virtual ~CDocTemplate();

    // SetMainFrame sets the window in which new frames are made. For child frames this is a CMDIFrameWnd.
    void SetMainFrame(CWnd* frame);
    CWnd* GetMainFrame() const;

    virtual CDocument* CreateNewDocument();
    virtual CFrameWnd* CreateNewFrame(CDocument* document, CFrameWnd* other = nullptr);
    virtual void InitialUpdateFrame(CFrameWnd* frame, CDocument* document, BOOL makeVisible = TRUE);
    void RemoveDocument(CDocument* document);  // deletes the document

    std::vector<CDocument*> GetDocuments() const;
    void CloseAllDocuments();

private:
    UINT m_resourceId;
    DocumentClasses m_classes;
    HWND m_mainFrame = {};
    std::vector<std::unique_ptr<CDocument>> m_documents;
};

using CMultiDocTemplate = CDocTemplate;
