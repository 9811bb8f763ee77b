// How Enter and Tab move the focus through an order form, and why they may stay at a field. These functions have no
// state.
#pragma once

#include "platform/core/String.h"
#include "ui/trade/bars/FormControls.h"

class COrderDraft;
class CWnd;

namespace EntryPath {

// Enter and Tab stop at these controls, in this order. The other controls follow, and the lists of terms come last.
constexpr int stops[] = {
    FormControl::Symbol,
    FormControl::OfLeg(FormControl::Symbol, 1),
    FormControl::Buy,
    FormControl::Sell,
    FormControl::OfLeg(FormControl::Buy, 1),
    FormControl::OfLeg(FormControl::Sell, 1),
    FormControl::Price,
    FormControl::Quantity,
    FormControl::Send,
};

bool IsCode(int control);
bool IsSide(int control);
bool IsListOfTerms(int control);

void PutInOrder(const CWnd& form);
// Returns true if Tab works like Enter in `control`: at all stops except Send, and in the form's last list of terms.
bool LeadsOnByTab(const CWnd& form, int control);
CWnd* FindNext(const CWnd& form, int control);  // the control that gets the focus after Enter

// Returns the field for a character that was typed on a button or list: Price or Symbol.
int FindFieldOf(char typed, int control);

// Why the order can't have the value in `control`, whose text is `text`; empty: there is no problem.
CString FindProblem(const COrderDraft& draft, int control, cstr text);

}  // namespace EntryPath
