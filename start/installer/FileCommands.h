// The installer's commands that work on files. None takes a value.
#pragma once

#include "platform/core/String.h"

void BackUpLogin(cstr);     // saves the machine's login servers as "Login.xml"
void TransUserList(cstr);   // keeps the watch lists of an older program for the next start to take over
void MoveRWDLLs(cstr);      // moves the folder with the user's copies of system files
void CopyDefToUser(cstr);   // copies the shared files for a user who keeps his own
void UpdateSysPage(cstr);   // drops the user's copies that are older than the built-in pages
void CheckComponent(cstr);  // can the shipped configuration be read?
