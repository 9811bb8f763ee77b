#pragma once

#include "platform/frames/View.h"

class CChildViewWnd;
class CPaneWnd;
class CSheetFrame;
class CTableSheets;
class CvelDoc;
struct PrintedTable;
struct RootWindowKind;

// The view of a work-space. It shows nothing itself: one root window, chosen by the document's address, fills it.
class CvelView : public CView {
public:
    CvelView();
    ~CvelView() override;

    CvelDoc* GetDocument() const;
    CChildViewWnd* GetRootWindow() const { return m_root.get(); }
    std::shared_ptr<CChildViewWnd> TakeUsedRoot();  // gives up the root window if the user is at work there; else null
    void ActivateRootWindow(BOOL active);
    void AutoSaveSoon();

    void OnInitialUpdate() override;
    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override;
    BOOL OnPreparePrinting(CPrintInfo* info) override;
    void OnBeginPrinting(CDC* dc, CPrintInfo* info) override;
    void OnPrint(CDC* dc, CPrintInfo* info) override;

protected:
    void OnDraw(CDC*) override {}
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnSize();
    void OnSetFocus();
    void OnDestroy();
    void OnTimer(UINT_PTR id);
    LRESULT PassToRoot(WPARAM wParam, LPARAM lParam);
    void OnRefresh();
    void OnPrintCommand(UINT command);
    void OnUpdatePrintCommand(CCmdUI* item);

    void ForgetPaneList();
    void ReplaceRoot(std::shared_ptr<CChildViewWnd> left);  // null: by a new one
    void SavePicture();
    std::vector<PrintRange> GetPrintRanges() const;
    CPaneWnd* GetPrintedPane(PrintRange range) const;  // returns the pane to print; null when the whole view is printed
    std::vector<CPaneWnd*> GetPrintedPanes(PrintRange range) const;
    std::vector<PrintedTable> PrepareTables(PrintRange range);
    CWnd& GetPrintedWindow(PrintRange range);

    const RootWindowKind* m_rootKind = nullptr;
    bool m_isAutoSaveDue = false;
    std::unique_ptr<CSheetFrame> m_sheetFrame;  // title, page number and time on each sheet
    std::vector<CTableSheets> m_printedTables;  // empty when a picture is printed
    std::shared_ptr<IPrintable> m_printout;     // of the printed pane, if that lays out its sheets itself
    std::shared_ptr<CChildViewWnd> m_root;
    // The view that was replaced last. One of its own functions may have opened the new page and still be running, so
    // it is deleted only at the next change.
    std::shared_ptr<CChildViewWnd> m_retiredRoot;
};
