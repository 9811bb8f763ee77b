#pragma once

class CWnd;
struct CQTModeData4;

// Opens the settings dialog. `settings` change only if it returns true.
bool EditQuickTradeSettings(CWnd& owner, CQTModeData4& settings);
