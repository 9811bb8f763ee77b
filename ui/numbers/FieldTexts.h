// Volumes and amounts of a quote, in the units in which the user reads them for that kind of symbol.
#pragma once

#include "platform/core/String.h"

class CStockKey;

// "1.23億", "45.6萬"; below 10,000 the plain number.
CString FormatNumberWanYi(double value, bool withDecimals);

// True for fields that FormatFieldValue and FormatFieldValueFine write; the record itself writes all others.
bool IsVolumeField(int field);

// `value` as the record holds it; "--" for NO_VALUE.
CString FormatFieldValue(const CStockKey& symbol, int field, double value);
CString FormatFieldValueFine(const CStockKey& symbol, int field, double value);  // one decimal more, for read-outs

// Any field as a plain number, for tables that are calculated with: "14265200" in place of "14.27M".
CString FormatFieldNumber(const CStockKey& symbol, int field);

// The unit behind a volume's text: "張", "口", "億" ...; may be empty.
CString GetVolumeUnitText(const CStockKey& symbol);
