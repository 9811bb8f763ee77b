// How the keys lead through an order form, and what holds them up at a field. No state.
#pragma once

#include "platform/core/String.h"
#include "ui/trade/bars/FormControls.h"

class COrderDraft;
class CWnd;

namespace EntryPath {

// Enter and Tab stop at these, in this order. Behind them come the other controls, and last the lists of terms.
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

bool IsSide(int control);
bool IsListOfTerms(int control);

void PutInOrder(const CWnd& form);
bool LeadsOnByTab(const CWnd& form, int control);  // Tab does what Enter does: at all stops but 下單, and the last list
CWnd* FindNext(const CWnd& form, int control);     // the next stop after Enter

// The field for a character typed on a control that has no text of its own: it begins a price, else a code.
int FindFieldOf(char typed, int control);

// Why the order can't have what a stop or the list of credit shows; empty: it can.
CString FindProblem(const COrderDraft& draft, int control, cstr text);

}  // namespace EntryPath
