// The user's default settings for each window type, stored in "def.xml".
#pragma once

class CModeData;

// Returns the settings with which new panes of the window type `mode` begin. If the user has saved none, GetInit
// returns 0.
const CModeData& GetDefaultModeData(int mode);

// Reads the file of the current user. If it is missing or damaged, the built-in defaults apply.
void LoadModeDefaults();
// Makes `settings` the default of their type, and writes the file.
bool SaveModeDefault(const CModeData& settings);
