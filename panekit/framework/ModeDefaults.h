// The user's default settings for each window type, stored in "def.xml".
#pragma once

class CModeData;

// Returns the user's default settings for a window type. `mode`: from 1 on. GetInit is 0 until he has saved such
// settings.
const CModeData& GetDefaultModeData(int mode);

// Reads the file of the current user. If it is missing or damaged, the built-in defaults apply.
void LoadModeDefaults();
// Makes `settings` the default of their type, and writes the file.
bool SaveModeDefault(const CModeData& settings);
