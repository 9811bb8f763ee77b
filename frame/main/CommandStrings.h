#pragma once

#include "pages/config/MenuConfig.h"

class CMainFrame;

// returns the area of a symbol, as addresses of web pages contain it; "A-CN" for an unknown one
CString GetAreaOf(cstr symbol);

// Runs commands given as text: "command://NAME", an address for the user's browser, or the address of a page.
class CCommandStrings {
public:
    explicit CCommandStrings(CMainFrame& frame)
        : m_frame(frame)
    {
    }

    // True when the user may run the command now. Otherwise its entry or button is grey.
    bool CanExecute(cstr command) const;
    bool Execute(cstr command, int openFlags);
    // Runs the command of a menu entry. "[PELM.MENUSYMBOL]" in it stands for the symbol in the symbol box.
    void ExecuteFromMenu(CString url);
    // Fills `symbol` into the address of a menu entry. The program's own views of one symbol also get the list in which
    // it was chosen, since + and - go on there.
    CString ExpandForSymbol(cstr url, cstr symbol) const;

    // Opens the page of a symbol or a list, which panes and keys ask for by the number of a PageFunction.
    void ExecuteFunction(int function, cstr argument);
    void RunLink(cstr arguments);

    // Opens the user's own page for a symbol if he has chosen one, else the system's. `symbol` may be followed by "|"
    // and a list.
    bool OpenSymbolPage(cstr symbol, SymbolPage page);
    // Returns the page that the configuration names for the symbol's kind; empty: none.
    static CString GetDefaultPageUrl(cstr symbol);
    static CString GetSymbolPageUrl(cstr symbol, SymbolPage page);

private:
    CMainFrame& m_frame;
};
