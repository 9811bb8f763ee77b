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

    // FALSE: nothing has changed.
    BOOL Parse(cstr text);
    BOOL Set(UrlKind kind, cstr path, cstr query = {});  // pages, modules and embedded web pages

    // A user's own page without the symbol that it was opened with, which went to the pane that was active then.
    CPageUrl WithoutSymbol() const;
    // the page's file, or a folder above it, has moved; false: the page lies elsewhere
    bool FollowMove(const Path& from, const Path& to);

    cstr GetUrl() const { return m_text; }
    UrlKind GetKind() const { return m_kind; }
    cstr GetPath() const { return m_path; }
    cstr GetQuery() const { return m_query; }
    std::optional<int> GetModuleType() const;

    // State: where the user was in a view when he left it. Neither part of the text nor compared.
    cstr GetState() const { return m_state; }
    void SetState(cstr state) { m_state = state; }

    // The root element of a link file. Folders and servers are stored as macros, and read as such.
    BOOL LoadLink(IAttrSet* root);
    void SaveLink(IAttrSet* root) const;

    // Case plays no part; an empty address equals none.
    bool operator==(const CPageUrl& other) const;

private:
    CString m_text;
    UrlKind m_kind = UrlKind::None;
    CString m_path;
    CString m_query;
    CString m_state;
};

CString ComposePageUrl(UrlKind kind, cstr path, cstr query = {});
bool IsUrlText(cstr text);  // true: an address, and not the path of a file

inline const CString BLANK_PAGE_URL = "page://";
inline const CString START_PAGE_URL = "module://0";
inline const CString HELP_MARKER = ";KeloHELP";  // at an address with this marker, the help pane shows beside the page

// Takes the first item with that key out of a query of items parted by ";", and answers what follows the key.
CString ExtractUrlParam(CString& query, cstr key);
