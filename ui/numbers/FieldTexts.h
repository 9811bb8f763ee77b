// Volumes and amounts of a quote, in the units in which the user reads them for that kind of symbol.
#pragma once

#include "platform/core/String.h"

class CStockKey;

// "1.23億", "45.6萬"; below 10,000 the plain number.
CString FormatNumberWanYi(double value, bool withDecimals);

// Whether a field is one that these two are for; all others are written by the record itself.
bool IsVolumeField(int field);

// `value` as the record holds it; "--" for NO_VALUE.
CString FormatFieldValue(const CStockKey& symbol, int field, double value);
CString FormatFieldValueFine(const CStockKey& symbol, int field, double value);  // a decimal more, for read-outs

// Of any field, for tables that are calculated with: "14265200" in place of "14.27M".
CString FormatFieldNumber(const CStockKey& symbol, int field);

// The word behind such a text: "張", "口", "億" ...; may be empty.
CString GetVolumeUnitText(const CStockKey& symbol);
