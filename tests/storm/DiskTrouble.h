// Replaces the system's functions for files, so that a test can kill the program in the middle of a write.
#pragma once

// Kills the program at the given call of a file function, counted from now. A write is left half done. 0: never.
void DieAtDiskCall(int callsFromNow);
