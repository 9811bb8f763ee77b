// The installer's commands that work on files. None takes a value.
#pragma once

#include "platform/core/String.h"

void BackUpLogin(cstr);     // the machine's login servers, as "Login.xml"
void TransUserList(cstr);   // the watch lists of an older program, for the next start to take over
void MoveRWDLLs(cstr);      // the folder of the user's copies of system files
void CopyDefToUser(cstr);   // the shared files, for a user who keeps his own
void UpdateSysPage(cstr);   // drops copies of built-in pages that are older than these
void CheckComponent(cstr);  // can the shipped configuration be read?
