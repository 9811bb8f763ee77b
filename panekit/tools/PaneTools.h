#pragma once

// Hands the drawing tools to the pane framework; their commands are grey until then.
void InstallPaneTools();
