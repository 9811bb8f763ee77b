// For test programs that start themselves again as a client, in order to kill this client many times.
#pragma once

#include "platform/core/Files.h"

#include <sys/types.h>

enum { Fine = 0, Faulty = 3 };

// Starts this program again as a client. Its arguments are those in `argv` up to the second, the seed, and "client".
pid_t StartClient(char** argv, const std::string& seed);

// Waits for the client, and kills it at the deadline. Returns its exit code; -1 when it was killed, or has killed
// itself.
int WaitOrKill(pid_t child, std::chrono::steady_clock::time_point deadline);
