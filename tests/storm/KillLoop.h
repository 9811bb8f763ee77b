// A program that runs itself as a client, so that it can kill that again and again.
#pragma once

#include "platform/core/Files.h"

#include <sys/types.h>

enum { Fine = 0, Faulty = 3 };

// Starts this program as a client, with its arguments up to the second, then the seed and "client".
pid_t StartClient(char** argv, const std::string& seed);

// Answers the client's exit code; -1 when it was killed, also by itself.
int WaitOrKill(pid_t child, std::chrono::steady_clock::time_point deadline);
