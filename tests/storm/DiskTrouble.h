// Stands between the program and the system's calls for files, so that the program can die inside a write.
#pragma once

// Kills the program at that call from now on, with a write half done; 0: never.
void DieAtDiskCall(int callsFromNow);
