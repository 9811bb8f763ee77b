#pragma once

class CWnd;

// ShowAbout and ShowAgreement are modal, and name the program and its version above their text.
void ShowAbout(CWnd* owner);
void ShowAgreement(CWnd* owner);
bool HasAgreement();  // false when the program was delivered without the text of an agreement
