// The dialogs for symbols, symbol lists and column sets. All are modal. Editing changes nothing until OK; then the
// dialog saves, tells all panes and returns true.
#pragma once

#include "modules/lists/ListID.h"
#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Files.h"

class CVELTitleMgr;
class CWnd;

// Lets the user search for a symbol. Null when he cancels.
SharedAttr DoSearchUI(const CVELSymbolListMgr& lists, CWnd* owner, cstr typed);

bool DoSelectUI(const CVELSymbolListMgr& lists, CWnd* owner, CListID& list);

// Edits the user's lists. The list with `listId` is selected first.
bool DoSymbolListUI(CVELSymbolListMgr& lists, CWnd* owner, cstr listId = "");

// Adds `symbols`, joined with ",", to a list that the user chooses or creates. The list with `listId` is proposed.
bool DoSymbolAddUI(CVELSymbolListMgr& lists, CWnd* owner, cstr symbols, cstr listId = "");

// Exports the lists that the user selects to a .velsl file or a mail.
void DoSymbolExportUI(const CVELSymbolListMgr& lists, CWnd* owner);

// Imports the lists of a .velsl file, or the codes of a text file into a list that the user chooses or creates. Returns
// a sentence that names these lists; an empty text when the user cancels.
Result<CString> DoSymbolImportUI(CVELSymbolListMgr& lists, CWnd* owner, const Path& file);

// Edits the column sets. DoTitleListUI selects the set with `titleId` first, and returns the ID of the set selected at
// the end, or nullopt when the user cancels. DoTitleNewUI starts with a new set.
std::optional<CString> DoTitleListUI(CVELTitleMgr& titles, CWnd* owner, cstr titleId = "");
bool DoTitleNewUI(CVELTitleMgr& titles, CWnd* owner);

struct IndicatorChoice {
    CString code;
    CString name;
};

// DoSearchIndi lets the user choose an economic figure, a commodity, a raw material or foreign futures from the
// InfoTable `infoTable`.
std::optional<IndicatorChoice> DoSearchIndi(CWnd* owner, int infoTable, cstr currentCode);
