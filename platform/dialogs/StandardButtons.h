// Adds the buttons at the foot of dialogs that are laid out at run time.
#pragma once

#include "platform/resources/DialogTemplate.h"

constexpr int ID_WIZBACK = 0x3023, ID_WIZNEXT = 0x3024, ID_WIZFINISH = 0x3025;

CString GetStandardCaption(int id);  // such as 是(&Y) for IDYES

// Adds a line of buttons below the controls of the template, flush right, and widens the template if need be.
void AppendStandardButtons(DialogTemplate& layout, const std::vector<int>& ids, int defaultId);

// Converts pixels to dialog units, rounded up.
constexpr int DialogUnitsFor(int pixels)
{
    return (pixels + pixelsPerDialogUnit - 1) / pixelsPerDialogUnit;
}
