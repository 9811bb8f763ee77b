#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

class CMenu;
class CPaneWnd;
class CWnd;

// Adds the symbol that a menu was opened for to a list.
constexpr UINT ID_ADD_MENU_SYMBOL = 6120;

// Adds the frame's commands for a symbol, a list to add it to, and an alert. The last two come to the pane, as
// `addCommand` and PaneCommand::SetAlert. False: the symbol is unknown, or the frame offers nothing.
bool AppendSymbolMenu(CMenu& menu, CPaneWnd& pane, cstr id, UINT addCommand = ID_ADD_MENU_SYMBOL);

void AddSymbolsToList(CWnd& window, cstr symbols, cstr usualList = {});
void SetUpAlert(CPaneWnd& pane, cstr id);
