#pragma once

#include "platform/menus/MenuTracker.h"

class CMainFrame;

void PrepareMenu(CMenu& menu, CWnd& owner);  // fills the menu and its sub-menus as if it opened now
void CollectItems(const CMenu& menu, std::vector<MenuItem>& items);
// entries of the menu bar and of the menus behind all bars' buttons
std::vector<MenuItem> CollectMenuItems(CMainFrame& frame);
