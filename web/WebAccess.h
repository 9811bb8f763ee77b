// Values for web pages, and the requests that pages may make.
#pragma once

#include "platform/web/WebFetch.h"

class CColorSet;
class CFontSize;

CString GetContentServerUrl();  // "http://host:port"; https unless it is on this machine
CString GetHelpUrl();           // the guide, one for all programs of the family; empty: there is none

// Takes an address as pages and menus hold it, with macros and marks. Only the content server is told who asks.
WebRequest MakeWebRequest(cstr address, cstr symbol = {});

// Takes an address whose macros are expanded: one of the content server may hold the user's key by now.
void OpenInUsersBrowser(cstr url);

// ForeignHostOf names the site of a page that is not the content server's: without its name in sight it could pass for
// the broker's. Empty for all others.
CString ForeignHostOf(cstr url);

// TitleOfPage begins with the host of a foreign site.
CString TitleOfPage(cstr url, cstr title);

// The word for a page that can't be asked for, because its server gave no ticket.
void TellPageMissing();

// The value of "b=" or "@symbolid="; empty when the address has neither.
CString GetSymbolOfAddress(cstr address);
CString WithSymbolInAddress(cstr address, cstr symbol);

// Built-in pages, modules, web addresses and commands by name: never a file, a plug-in or an argument for one.
bool MayPageOpen(cstr command);

// Empty for a key that pages must not know.
CString GetValueForPage(cstr key, cstr symbol);

// The colour set's style sheet in the sizes of a font, with the user's colours for a rise and a fall.
CString ExpandFontSizeMacros(const CColorSet& colors, const CFontSize& font);

CString HtmlColor(COLORREF color);
CString EscapeHtmlText(CString text);
