// The installers that the embedded services offer: shell scripts with an archive behind them. Their arguments are the
// data folder and the program's folder. They write below the data folder only.
#pragma once

#include "platform/core/String.h"

struct ArchivedFile {
    CString name;
    int mode;
    std::string content;
};

std::string MakeArchive(const std::vector<ArchivedFile>& files);

// Makes the installer of a component. It leaves the component in "Components/KEY", with a script that uninstalls it.
std::string MakeComponentInstaller(cstr key, cstr version);
// Makes a package for the system's package manager. It only adds a text to the system's documentation.
std::string MakePackage(cstr key, cstr version);
// Makes the installer of the companion program for US stocks. Empty when that program does not lie beside this one.
std::string MakeCompanionInstaller(cstr key, cstr version);
// Makes an installer that brings no new program: it has the client note the update in its history, and deletes itself.
std::string MakeProgramInstaller(cstr key, cstr version);
