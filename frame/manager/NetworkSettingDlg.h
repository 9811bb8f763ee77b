#pragma once

class CWnd;

// Lets the user choose how the quote line connects, and saves the choice. False when the dialog was cancelled.
bool EditNetworkSettings(CWnd* owner);
