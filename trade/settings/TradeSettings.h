// The two sheets of the user's trade settings. Modal; they work on a copy, which OK makes the live one and saves.
#pragma once

class CWnd;

void EditTradeSettings(CWnd& owner);
void EditTradeSafetySettings(CWnd& owner);
