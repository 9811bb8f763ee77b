// Commands of the installer that work on files. They do not use their argument.
#pragma once

#include "platform/core/String.h"

void BackUpLogin(cstr);     // saves the machine's login servers as "Login.xml"
void TransUserList(cstr);   // keeps the watch lists of an older program for the next start to take over
void MoveRWDLLs(cstr);      // moves the folder with the user's copies of system files
void CopyDefToUser(cstr);   // gives a user who keeps his own settings a copy of the shared files
void UpdateSysPage(cstr);   // deletes the user's copies of built-in pages that are older than the pages themselves
void CheckComponent(cstr);  // reports an error if the built-in menu configuration cannot be read
