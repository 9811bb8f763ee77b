#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

class CMenu;
class CPaneWnd;
class CWnd;

// Menu command: adds the symbol whose menu is open to a list.
constexpr UINT ID_ADD_MENU_SYMBOL = 6120;

// Appends a symbol's commands to a menu: those of the main frame, "add to list" and "set alert". The pane must handle
// the last two, which it gets as `addCommand` and PaneCommand::SetAlert. False: the symbol is unknown.
bool AppendSymbolMenu(CMenu& menu, CPaneWnd& pane, cstr id, UINT addCommand = ID_ADD_MENU_SYMBOL);

void AddSymbolsToList(CWnd& window, cstr symbols, cstr usualList = {});
void SetUpAlert(CPaneWnd& pane, cstr id);
