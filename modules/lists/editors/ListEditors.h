// The dialogs for symbols, lists and column sets. All are modal. Those that edit change nothing before OK;
// then they save, tell every pane and answer true.
#pragma once

#include "modules/lists/ListID.h"
#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Files.h"

class CVELTitleMgr;
class CWnd;

// Null when the user gave up.
SharedAttr DoSearchUI(const CVELSymbolListMgr& lists, CWnd* owner, cstr typed);

bool DoSelectUI(const CVELSymbolListMgr& lists, CWnd* owner, CListID& list);

// Edits the user's lists, beginning with the one of that ID.
bool DoSymbolListUI(CVELSymbolListMgr& lists, CWnd* owner, cstr listId = "");

// Adds symbols, joined with ",", to a list that the user picks or makes; the one of that ID is proposed.
bool DoSymbolAddUI(CVELSymbolListMgr& lists, CWnd* owner, cstr symbols, cstr listId = "");

// Writes lists that the user picks to a .velsl file, or mails them.
void DoSymbolExportUI(const CVELSymbolListMgr& lists, CWnd* owner);

// Imports a .velsl file, or the codes of a text file into a list that the user picks or makes.
// Answers a sentence that names the lists which took the symbols; an empty one when the user gave up.
Result<CString> DoSymbolImportUI(CVELSymbolListMgr& lists, CWnd* owner, const Path& file);

// Edits the column sets, beginning with the one of that ID, or with a new one that becomes the last. The first answers
// the ID of the set that was in view at the end, nothing when the user gave up.
std::optional<CString> DoTitleListUI(CVELTitleMgr& titles, CWnd* owner, cstr titleId = "");
bool DoTitleNewUI(CVELTitleMgr& titles, CWnd* owner);

struct IndicatorChoice {
    CString code;
    CString name;
};

// Picks an economic figure, a commodity, a raw material or foreign futures from its InfoTable.
std::optional<IndicatorChoice> DoSearchIndi(CWnd* owner, int infoTable, cstr currentCode);
