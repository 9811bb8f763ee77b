#pragma once

class CWnd;

// Lets the user choose how to connect to the quote server, and saves the choice. False when the dialog was cancelled.
bool EditNetworkSettings(CWnd* owner);
