#pragma once

#include "platform/core/String.h"

// CHtmlExternal: "window.external" for the scripts of a trusted page. The page waits meanwhile, inside an event of the
// engine: whatever opens or closes a page, a menu or a dialog must be posted.
class CHtmlExternal {
public:
    CString Invoke(cstr name, std::vector<CString> arguments);  // calls the function below that has this name

    // The page and its view
    virtual void SetPageUrl(cstr /*url*/, cstr /*title*/) {}  // serves the script's "SetPageTitle", too
    virtual CString GetViewSize() { return {}; }
    virtual void OnWriteLog(cstr /*text*/) {}

    // The program
    virtual CString GetSysValue(cstr /*key*/, cstr /*symbol*/) { return {}; }
    virtual void OpenUrl(cstr /*url*/) {}
    virtual void ShowSymbolMenu(cstr /*symbol*/) {}
    virtual CString GetPageJSON() { return {}; }
    virtual CString GetPageUrl(cstr /*id*/) { return {}; }

    // Data; symbols and fields are lists with commas. They come by the page's "OnQuote" and "OnHtmlData".
    virtual void SetQuoteList(cstr /*symbols*/, cstr /*fields*/) {}
    virtual void RemoveQuoteList() {}
    virtual CString GetQuote(cstr /*symbol*/, cstr /*fields*/) { return {}; }
    virtual void AddHtmlData(cstr /*id*/) {}

    // Values kept with the work-space, and with the pane (also "SetPageParam", "GetPageParam")
    virtual void SetValue(cstr /*name*/, cstr /*value*/) {}
    virtual CString GetValue(cstr /*name*/) { return {}; }
    virtual void SetPaneValue(cstr /*name*/, cstr /*value*/) {}
    virtual CString GetPaneValue(cstr /*name*/) { return {}; }

    // For the other panes of the page
    virtual void OnPageCommand(cstr /*text*/) {}
    virtual void SendSymbolList(cstr /*symbols*/) {}

    // The filters of the bill views
    virtual void SetFilter(cstr /*filter*/) {}
    virtual CString GetFilter() { return {}; }
    virtual void SetDetailFilter(cstr /*filter*/) {}
    virtual CString GetDetailFilter() { return {}; }

protected:
    ~CHtmlExternal() = default;
};
