#pragma once

#include "pages/model/PageUrl.h"
#include "platform/windows/Wnd.h"

class CvelDoc;

// The window that fills a work-space: a page, a module's view or a web page. Its view makes it anew for each address.
// It gets WM_SHOW_SYMBOL and WM_SHOW_LIST, and is offered every command.
class CChildViewWnd : public CWnd {
public:
    CvelDoc* GetViewDocument() const;

    // Life
    virtual void InitialUpdate() {}
    virtual void OnViewShown(BOOL /*shown*/) {}  // its work-space came or went
    virtual void ReleaseDocumentData() {}        // the document is about to show something else

    // Symbols
    virtual BOOL GetCurrentSymbol(CString& /*id*/) const { return FALSE; }
    virtual BOOL GetCurrentListText(CString& /*list*/) const { return FALSE; }
    virtual BOOL CanTakeSymbol(cstr /*id*/) const { return FALSE; }

    // Where the user is, as a text. Frames that show one page share its file, but each has a place of its own.
    virtual CString GetPlace() const { return {}; }
    virtual void ReturnToPlace(cstr /*place*/) {}

    // Keys; TRUE: taken.
    virtual BOOL PreviewKey(UINT /*key*/) { return FALSE; }  // Escape, before it goes back a page
    virtual BOOL HandleTypedCode(CString& /*code*/) { return FALSE; }
    virtual BOOL AcceptsTypedText() const { return TRUE; }
    virtual BOOL HandleKey(UINT key) { return TranslateFunctionKey(key); }

    // Runs the function keys, and hands typed characters to the symbol box.
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    BOOL TranslateFunctionKey(UINT key);
    bool IsOwnKeyMessage(const MSG& message) const;  // not of a field that takes text, nor of a dialog
};

// What shows the addresses of a kind, or of one module. It joins the program with one line in its source:
//
//     static const ModuleView<CFXTableViewWnd> moduleView{6};
using MakeRootWindow = std::unique_ptr<CChildViewWnd> (*)();
void RegisterModuleView(int moduleType, MakeRootWindow make);
void RegisterUrlView(UrlKind kind, MakeRootWindow make);
MakeRootWindow FindRootWindowMaker(const CPageUrl& url);  // null: nothing shows it

template <class Window>
struct ModuleView {
    explicit ModuleView(int moduleType)
    {
        RegisterModuleView(moduleType, []() -> std::unique_ptr<CChildViewWnd> { return std::make_unique<Window>(); });
    }
};
