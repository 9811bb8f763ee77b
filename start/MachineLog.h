#pragma once

// Writes to the main log what processor, memory, system, monitors and network adapters the machine has.
void LogSystemInfo();

// Saves this program's version in the settings store. Earlier versions stay there as its history.
void WriteAppList();
