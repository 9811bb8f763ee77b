#pragma once

#include "pages/config/MenuConfig.h"

class CMainFrame;

CString GetAreaOf(cstr symbol);  // area of a symbol in the addresses of web pages; "A-CN" for an unknown one

// Runs what is started by name: "command://NAME", an address for the user's browser, or a page.
class CCommandStrings {
public:
    explicit CCommandStrings(CMainFrame& frame)
        : m_frame(frame)
    {
    }

    bool CanExecute(cstr command) const;  // false: the entry or button for the command is grey
    bool Execute(cstr command, int openFlags);
    void ExecuteFromMenu(CString url);  // "[PELM.MENUSYMBOL]" stands for the symbol in the symbol box

    // Numbers by which panes and keys ask for a symbol's or a list's page.
    void ExecuteFunction(int function, cstr argument);
    void RunLink(cstr arguments);

    // `symbol` may have "|" and a list behind it. The user's own page of that kind comes before the system's.
    bool OpenSymbolPage(cstr symbol, SymbolPage page);
    static CString GetDefaultPageUrl(cstr symbol);  // empty unless the configuration names a page for the symbol's kind
    static CString GetSymbolPageUrl(cstr symbol, SymbolPage page);

private:
    CMainFrame& m_frame;
};
