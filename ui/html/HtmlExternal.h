#pragma once

#include "platform/core/String.h"

// CHtmlExternal: the object "window.external" for the scripts of a trusted page. The page waits during each call:
// opening or closing a page, menu or dialog must be posted.
class CHtmlExternal {
public:
    // Calls the function of this class that is called `name`.
    CString Invoke(cstr name, std::vector<CString> arguments);

    // scripts can also call SetPageUrl by the name "SetPageTitle"
    virtual void SetPageUrl(cstr /*url*/, cstr /*title*/) {}
    virtual CString GetViewSize() { return {}; }
    virtual void OnWriteLog(cstr /*text*/) {}

    virtual CString GetSysValue(cstr /*key*/, cstr /*symbol*/) { return {}; }
    virtual void OpenUrl(cstr /*url*/) {}
    virtual void ShowSymbolMenu(cstr /*symbol*/) {}
    virtual CString GetPageJSON() { return {}; }
    virtual CString GetPageUrl(cstr /*id*/) { return {}; }

    // Subscribes to quotes for the page. Symbols and fields are lists separated by commas. The data are passed to the
    // functions "OnQuote" and "OnHtmlData" of the page.
    virtual void SetQuoteList(cstr /*symbols*/, cstr /*fields*/) {}
    virtual void RemoveQuoteList() {}
    virtual CString GetQuote(cstr /*symbol*/, cstr /*fields*/) { return {}; }
    virtual void AddHtmlData(cstr /*id*/) {}

    // SetValue is stored with the work-space, SetPaneValue with the pane. Scripts can also call SetPaneValue by the
    // name "SetPageParam".
    virtual void SetValue(cstr /*name*/, cstr /*value*/) {}
    virtual CString GetValue(cstr /*name*/) { return {}; }
    virtual void SetPaneValue(cstr /*name*/, cstr /*value*/) {}
    virtual CString GetPaneValue(cstr /*name*/) { return {}; }

    // Sends a text or a list of symbols to the other panes of the page.
    virtual void OnPageCommand(cstr /*text*/) {}
    virtual void SendSymbolList(cstr /*symbols*/) {}

    // Filters that the user has set in the views for bills.
    virtual void SetFilter(cstr /*filter*/) {}
    virtual CString GetFilter() { return {}; }
    virtual void SetDetailFilter(cstr /*filter*/) {}
    virtual CString GetDetailFilter() { return {}; }

protected:
    ~CHtmlExternal() = default;
};
