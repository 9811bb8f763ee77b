#pragma once

#include "pages/config/MenuConfig.h"

class CMainFrame;

CString GetAreaOf(cstr symbol);  // area of a symbol in the addresses of web pages; "A-CN" for an unknown one

// Runs commands given as text: "command://NAME", an address for the user's browser, or the address of a page.
class CCommandStrings {
public:
    explicit CCommandStrings(CMainFrame& frame)
        : m_frame(frame)
    {
    }

    bool CanExecute(cstr command) const;  // false: the entry or button for the command is grey
    bool Execute(cstr command, int openFlags);
    void ExecuteFromMenu(CString url);  // "[PELM.MENUSYMBOL]" stands for the symbol in the symbol box

    // `function` is a PageFunction: panes and keys use it to open the page of a symbol or a list.
    void ExecuteFunction(int function, cstr argument);
    void RunLink(cstr arguments);

    // Opens the user's own page for a symbol if he has chosen one, else the system's. `symbol` may be followed by "|"
    // and a list.
    bool OpenSymbolPage(cstr symbol, SymbolPage page);
    static CString GetDefaultPageUrl(cstr symbol);  // empty unless the configuration names a page for the symbol's kind
    static CString GetSymbolPageUrl(cstr symbol, SymbolPage page);

private:
    CMainFrame& m_frame;
};
