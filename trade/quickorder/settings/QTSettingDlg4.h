#pragma once

class CWnd;
struct CQTModeData4;

// Modal. The settings change only when it answers true.
bool EditQuickTradeSettings(CWnd& owner, CQTModeData4& settings);
