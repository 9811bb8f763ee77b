#pragma once

#include "platform/resources/DialogTemplate.h"

#include <memory>

class CControl;
class CWnd;

// Makes the window that one entry of a template describes.
std::unique_ptr<CControl> CreateDialogControl(const DialogControl& entry, CWnd& dialog);
