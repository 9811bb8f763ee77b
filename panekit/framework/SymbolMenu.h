#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

class CMenu;
class CPaneWnd;
class CWnd;

// Command: adds the symbol that the menu was opened for to a list.
constexpr UINT ID_ADD_MENU_SYMBOL = 6120;

// Appends the main frame's commands for a symbol, "add to list" and "set alert". The pane gets the last two as
// `addCommand` and PaneCommand::SetAlert. False: the symbol is unknown, or the frame has no commands for it.
bool AppendSymbolMenu(CMenu& menu, CPaneWnd& pane, cstr id, UINT addCommand = ID_ADD_MENU_SYMBOL);

void AddSymbolsToList(CWnd& window, cstr symbols, cstr usualList = {});
void SetUpAlert(CPaneWnd& pane, cstr id);
