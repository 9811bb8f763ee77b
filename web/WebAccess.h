// Values that web pages may read, and requests that they may make.
#pragma once

#include "platform/web/WebFetch.h"

class CColorSet;
class CFontSize;

CString GetHelpUrl();  // the program's guide; empty: there is none

// Makes the request for an address, which may hold macros as in pages and menus. Only the content server is told who
// the user is.
WebRequest MakeWebRequest(cstr address, cstr symbol = {});

// Opens `url`, in which macros must already be replaced. An address of the content server may contain the user's key,
// and is opened so that others can't read it.
void OpenInUsersBrowser(cstr url);

// Tells the user that a page can't be opened, because its server gave no token.
void TellPageMissing();

// The symbol in an address, which follows "b=" or "@symbolid="; empty if there is none.
CString GetSymbolOfAddress(cstr address);
CString WithSymbolInAddress(cstr address, cstr symbol);

// True if a web page may open `command`: built-in pages, modules, web addresses and commands by name. False for a file,
// a plug-in, or an argument for one.
bool MayPageOpen(cstr command);

// The value that a web page asks for by its name `key`. Empty if pages must not know it.
CString GetValueForPage(cstr key, cstr symbol);

// ExpandFontSizeMacros returns the style sheet of a colour set. Its text sizes depend on the size of `font`.
CString ExpandFontSizeMacros(const CColorSet& colors, const CFontSize& font);

CString HtmlColor(COLORREF color);
