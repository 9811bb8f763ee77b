#pragma once

class CWnd;
struct CSplitSettings;

// Shows the settings of a split page. False: the user cancelled, and `settings` are unchanged.
bool EditSplitSettings(CWnd* owner, CSplitSettings& settings);
