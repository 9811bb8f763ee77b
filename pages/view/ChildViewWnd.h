#pragma once

#include "pages/model/PageUrl.h"
#include "platform/core/Result.h"
#include "platform/windows/Wnd.h"

class CvelDoc;
struct PrintedTable;

// The window that fills a work-space: a page, a module's view or a web page. A new one is made for each address. It
// gets WM_SHOW_SYMBOL and WM_SHOW_LIST, and is offered every command.
class CChildViewWnd : public CWnd {
public:
    CvelDoc* GetViewDocument() const;

    virtual void InitialUpdate() {}
    virtual void OnViewShown(BOOL /*shown*/) {}  // called when the work-space is shown or hidden
    virtual void ReleaseDocumentData() {}        // called before the document shows another address
    // Returns TRUE if this window can show the document's new address, which is of the same kind. Otherwise a new
    // window is made.
    virtual BOOL ShowNextAddress() { return FALSE; }
    // IsAtWork is true for a website that the user has pressed or typed in: made anew, it would lose a half-filled form
    // or a payment's answer. GoOutOfSight lets it go on unseen, but neither its scripts nor the next login reach the
    // program through it. ReturnTo shows it in `parent` as he has left it.
    virtual bool IsAtWork() const { return false; }
    virtual void GoOutOfSight() {}
    virtual void ReturnTo(CWnd& /*parent*/) {}

    // Symbols
    virtual BOOL GetCurrentSymbol(CString& /*id*/) const { return FALSE; }  // the symbol to which commands apply
    // The symbol that an order would be for; may be empty.
    virtual CString GetShownSymbol() const;
    virtual BOOL GetCurrentListText(CString& /*list*/) const { return FALSE; }
    virtual BOOL CanTakeSymbol(cstr /*id*/) const { return FALSE; }

    // CanGoBack returns TRUE if the view has gone on by itself, as to the answer to a form. GoBack returns from there.
    virtual BOOL CanGoBack() const { return FALSE; }
    virtual void GoBack() {}

    // Returns what the user is looking at, such as the active pane, so that ReturnToPlace can show it again.
    virtual CString GetPlace() const { return {}; }
    virtual void ReturnToPlace(cstr /*place*/) {}

    // CanPrint tells whether the view can be printed by `command`, a print command in PageCommand. If PrintItself
    // returns FALSE, a picture of the view is printed.
    virtual BOOL CanPrint(UINT /*command*/) const { return TRUE; }
    virtual BOOL PrintItself(UINT /*command*/) { return FALSE; }
    // Returns the rows to print in place of a picture that would end where the window does; null: there are none.
    virtual std::unique_ptr<PrintedTable> PreparePrint() const;

    // The functions for keys return TRUE when the view has used the key.
    virtual BOOL PreviewKey(UINT /*key*/) { return FALSE; }  // gets Escape before that key goes back one page
    virtual BOOL HandleTypedCode(CString& /*code*/) { return FALSE; }
    virtual BOOL AcceptsTypedText() const { return TRUE; }
    virtual BOOL HandleKey(UINT key) { return TranslateFunctionKey(key); }

    // Runs the function keys, and hands typed characters to the symbol box.
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    BOOL TranslateFunctionKey(UINT key);
    // True when a key is meant for this view, and not for a dialog or a text field.
    bool IsOwnKeyMessage(const MSG& message) const;
};

// RootWindowKind: the view for a kind of address, for a module, or for pages with a certain Content.
struct RootWindowKind {
    using Check = Result<> (*)(const CPageUrl& url, CWnd* view);

    std::unique_ptr<CChildViewWnd> (*make)() = nullptr;
    UINT titleId = 0;       // the title for an address that no menu names
    Check check = nullptr;  // refuses an address that can't be opened now; the previous page then stays
};

void RegisterModuleView(int moduleType, RootWindowKind kind);
void RegisterUrlView(UrlKind urlKind, RootWindowKind kind);
void RegisterPageContentView(cstr content, RootWindowKind kind);
// Returns the kind of view that can show the address; null when there is none. `content` is the Content of the active
// page.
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
