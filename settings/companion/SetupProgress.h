#pragma once

// How far the installation of the companion has come. Other programs can read this in "SetupStatus.ini".
enum class SetupProgress { NoFile, Begin, Download, Setup, End };

SetupProgress LoadSetupProgress();
void SaveSetupProgress(SetupProgress progress);
