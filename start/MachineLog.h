#pragma once

// Writes what machine this is to the main log.
void LogSystemInfo();

// Notes this version in the settings store, and keeps the earlier ones as its history.
void WriteAppList();
