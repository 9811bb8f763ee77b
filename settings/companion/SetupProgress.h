#pragma once

// How far the companion's installation has come, as other programs may read it in "SetupStatus.ini".
enum class SetupProgress { NoFile, Begin, Download, Setup, End };

SetupProgress LoadSetupProgress();
void SaveSetupProgress(SetupProgress progress);
