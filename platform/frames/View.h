#pragma once

#include "platform/printing/Printing.h"
#include "platform/windows/Wnd.h"

class CDocument;
class CFrameWnd;

// Shows a document inside a frame. Commands that it does not handle go to the document.
// It deletes itself with its window.
class CView : public CWnd, public IPrintable {
public:
    ~CView() override;

    CDocument* GetDocument() const { return m_pDocument; }
    CFrameWnd* GetParentFrame() const;

    virtual void OnInitialUpdate();  // called when the document is open, so that the view can show it
    // OnActivateView is called when the user changes from one view to another. By default the new view takes the focus.
    virtual void OnActivateView(BOOL activate, CView* activated, CView* deactivated);
    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override;

    BOOL OnPreparePrinting(CPrintInfo* info) override;  // by default names the print job after the document
    void OnPrint(CDC* dc, CPrintInfo* info) override;   // by default calls OnDraw

protected:
    // Handlers for a derived view's commands
    void OnFilePrint() { PrintWithDialog(*this, *this); }
    void OnFilePrintPreview() { ShowPrintPreview(*this, *this); }

    virtual void OnDraw(CDC* dc) = 0;
    void PostNcDestroy() override;

    int OnCreate(CREATESTRUCT* create);
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    friend class CDocument;

    void OnPaint();

    CDocument* m_pDocument = nullptr;
};
