#pragma once

#include "platform/menus/MenuTracker.h"

class CMainFrame;

void PrepareMenu(CMenu& menu, CWnd& owner);  // fills the menu and its sub-menus, as happens when a user opens it
void CollectItems(const CMenu& menu, std::vector<MenuItem>& items);
// Returns the entries of the menu bar, and of the menus that buttons of other bars open.
std::vector<MenuItem> CollectMenuItems(CMainFrame& frame);
