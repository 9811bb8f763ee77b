// The settings that the user made the default of each window type; kept in "def.xml".
#pragma once

class CModeData;

// The defaults of a mode from 1 on. Their Init is set once the user has saved a default.
const CModeData& GetDefaultModeData(int mode);

// Reads the file of the current user; without a sound one, the built-in defaults hold.
void LoadModeDefaults();
// Makes `settings` the default of their type, and writes the file.
bool SaveModeDefault(const CModeData& settings);
