// The two dialogs for the user's trade settings. They are modal and edit a copy, which OK activates and saves.
#pragma once

class CWnd;

void EditTradeSettings(CWnd& owner);
void EditTradeSafetySettings(CWnd& owner);
