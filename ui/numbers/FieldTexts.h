// Formats volumes and amounts of a quote in the unit that is usual for the type of symbol.
#pragma once

#include "platform/core/String.h"

class CStockKey;

// Formats a number with 億 or 萬, for example "1.23億" or "45.6萬"; without a unit below 10,000.
CString FormatNumberWanYi(double value, bool withDecimals);

// True for fields that FormatFieldValue and FormatFieldValueFine format. For others, use the record's GetFieldText.
bool IsVolumeField(int field);

// Formats the value of a volume field in the unit that is usual for the symbol. `value`: as stored in the record; "--"
// for NO_VALUE.
CString FormatFieldValue(const CStockKey& symbol, int field, double value);
// Formats like FormatFieldValue, with one decimal more.
CString FormatFieldValueFine(const CStockKey& symbol, int field, double value);

// The field as a number for calculations, "14265200" instead of "14.27M".
CString FormatFieldNumber(const CStockKey& symbol, int field);

// The unit of the symbol's volumes: "張", "口", "億" ...; may be empty.
CString GetVolumeUnitText(const CStockKey& symbol);
