#pragma once

#include "pages/model/PageUrl.h"
#include "platform/core/Result.h"
#include "platform/windows/Wnd.h"

class CvelDoc;

// The window that fills a work-space: a page, a module's view or a web page. Its view makes it anew for each address.
// It gets WM_SHOW_SYMBOL and WM_SHOW_LIST, and is offered every command.
class CChildViewWnd : public CWnd {
public:
    CvelDoc* GetViewDocument() const;

    // Life
    virtual void InitialUpdate() {}
    virtual void OnViewShown(BOOL /*shown*/) {}  // the work-space came or went
    virtual void ReleaseDocumentData() {}        // the document is about to show something else
    // TRUE: it shows the document's new address, which is of its own kind, itself. Else a new window is made.
    virtual BOOL ShowNextAddress() { return FALSE; }

    // Symbols
    virtual BOOL GetCurrentSymbol(CString& /*id*/) const { return FALSE; }  // the symbol that commands are for
    virtual CString GetShownSymbol() const;  // the symbol that an order would be for; may be empty
    virtual BOOL GetCurrentListText(CString& /*list*/) const { return FALSE; }
    virtual BOOL CanTakeSymbol(cstr /*id*/) const { return FALSE; }

    // Place: where the user is in the view, as a text. Frames that show one page share its file, but not the place. The
    // history keeps the place of a view that is no page as the state of its address, and returns to it after
    // InitialUpdate.
    virtual CString GetPlace() const { return {}; }
    virtual void ReturnToPlace(cstr /*place*/) {}

    // Printing, by the three commands of PageCommand. Unless it does that itself, its picture is printed.
    virtual BOOL CanPrint(UINT /*command*/) const { return TRUE; }
    virtual BOOL PrintItself(UINT /*command*/) { return FALSE; }

    // Keys; TRUE: taken.
    virtual BOOL PreviewKey(UINT /*key*/) { return FALSE; }  // Escape, before it goes back a page
    virtual BOOL HandleTypedCode(CString& /*code*/) { return FALSE; }
    virtual BOOL AcceptsTypedText() const { return TRUE; }
    virtual BOOL HandleKey(UINT key) { return TranslateFunctionKey(key); }

    // Runs the function keys, and hands typed characters to the symbol box.
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    BOOL TranslateFunctionKey(UINT key);
    bool IsOwnKeyMessage(const MSG& message) const;  // false for keys of a dialog, or of a field that takes text
};

// RootWindowKind: the view for a kind of address, for a module, or for pages with a certain Content.
struct RootWindowKind {
    using Check = Result<> (*)(const CPageUrl& url, CWnd* view);

    std::unique_ptr<CChildViewWnd> (*make)() = nullptr;
    UINT titleId = 0;       // the title for an address that no menu names
    Check check = nullptr;  // a refusal leaves the document as it is
};

void RegisterModuleView(int moduleType, RootWindowKind kind);
void RegisterUrlView(UrlKind urlKind, RootWindowKind kind);
void RegisterPageContentView(cstr content, RootWindowKind kind);
// Null: nothing shows it. `content` is that of a page set's active page.
const RootWindowKind* FindRootWindowKind(const CPageUrl& url, cstr content = {});

template <class Window>
std::unique_ptr<CChildViewWnd> MakeRootWindow()
{
    return std::make_unique<Window>();
}

// A root window joins the program with one line in its source:
//
//     const ModuleView<CFXTableViewWnd> moduleView{6};
//     const PageContentView<CSplitPageView> pageView{"SplitPage"};
template <class Window>
struct ModuleView {
    explicit ModuleView(int moduleType, UINT titleId = 0, RootWindowKind::Check check = nullptr)
    {
        RegisterModuleView(moduleType, {MakeRootWindow<Window>, titleId, check});
    }
};

template <class Window>
struct UrlView {
    explicit UrlView(UrlKind kind, UINT titleId = 0, RootWindowKind::Check check = nullptr)
    {
        RegisterUrlView(kind, {MakeRootWindow<Window>, titleId, check});
    }
};

template <class Window>
struct PageContentView {
    explicit PageContentView(cstr content) { RegisterPageContentView(content, {MakeRootWindow<Window>}); }
};
