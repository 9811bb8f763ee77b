#pragma once

#include "platform/core/Files.h"
#include "platform/core/String.h"
#include "platform/core/Types.h"

class IAttrSet;

enum class UrlKind {
    None,
    Page,            // "page://": a file, "[PELM.RCFILE]\name", or nothing for a new page
    Web,             // "http://"
    Module,          // "module://": a built-in view, by number
    External,        // "ohttp://", for the user's browser
    ExternalSecure,  // "ohttps://"
    Profile,         // "http-F10://"
    Web2,            // "http2://"
};

// The address of anything that a work-space can show: scheme[/sub-scheme]://path[?query]
class CPageUrl {
public:
    CPageUrl() = default;
    CPageUrl(UrlKind kind, cstr path, cstr query = {}) { Set(kind, path, query); }

    // Reads the address from `text`. Returns FALSE, and changes nothing, if it is not valid.
    BOOL Parse(cstr text);
    BOOL Set(UrlKind kind, cstr path, cstr query = {});  // accepts only pages, modules and embedded web pages

    // Returns the address of a user's own page without its symbol, which was meant only for the pane that was active
    // then.
    CPageUrl WithoutSymbol() const;
    // Adapts the address after `from` was moved, which may be the page's file or a folder above it. False if the page
    // lies elsewhere.
    bool FollowMove(const Path& from, const Path& to);

    cstr GetUrl() const { return m_text; }
    UrlKind GetKind() const { return m_kind; }
    cstr GetPath() const { return m_path; }
    cstr GetQuery() const { return m_query; }
    std::optional<int> GetModuleType() const;

    // Returns what the user was looking at when he left the view, as CChildViewWnd::GetPlace describes it. The
    // address's text does not contain this.
    cstr GetState() const { return m_state; }
    void SetState(cstr state) { m_state = state; }

    // Reads the address from `root`, the root element of a link file, in which folders and servers are written as
    // macros.
    BOOL LoadLink(IAttrSet* root);
    void SaveLink(IAttrSet* root) const;

    // Ignores upper and lower case. An address without a kind equals no other.
    bool operator==(const CPageUrl& other) const;

private:
    CString m_text;
    UrlKind m_kind = UrlKind::None;
    CString m_path;
    CString m_query;
    CString m_state;
};

CString ComposePageUrl(UrlKind kind, cstr path, cstr query = {});
bool IsUrlText(cstr text);  // true when the text is an address, and not the path of a file

inline const CString BLANK_PAGE_URL = "page://";
inline const CString START_PAGE_URL = "module://0";
inline const CString HELP_MARKER = ";KeloHELP";  // at the end of an address: opens the help pane beside the page

// ExtractUrlParam removes the first item that contains `key` from a query such as "a;b;c". Returns the text behind
// `key` in this item.
CString ExtractUrlParam(CString& query, cstr key);
