#pragma once

// Formulas that weigh prices with volume. Where nothing else is said, p[0] is the period and there is one line.

#include "charts/formulas/Formula.h"

// Lines: the volume, then its average over each of four periods.
void CalcVolMA(const TAColumns&, TALines&, const TAParams&, const TAPass&);

void CalcVAO(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcTAPI(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcVR(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcVRC(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcPVC(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcMFI(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcEMV(const TAColumns&, TALines&, const TAParams&, const TAPass&);  // lines: ease of movement, its average

// Running totals and indexes from the pass's origin on.
void CalcOBV(const TAColumns&, TALines&, const TAParams&, const TAPass&);  // also has values before the origin
void CalcVA(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcVVA(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcCV(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcPVT(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcNVI(const TAColumns&, TALines&, const TAParams&, const TAPass&);
void CalcPVI(const TAColumns&, TALines&, const TAParams&, const TAPass&);
