#pragma once

class CWnd;

// Both are modal, and name the program and its version above their text.
void ShowAbout(CWnd* owner);
void ShowAgreement(CWnd* owner);
bool HasAgreement();  // its text comes with the deployment
