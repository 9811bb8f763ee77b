#pragma once

class CWnd;
struct CSplitSettings;

// False: the user gave up, and nothing has changed.
bool EditSplitSettings(CWnd* owner, CSplitSettings& settings);
