#pragma once

#include "modules/records/CountedUnit.h"
#include "platform/core/Types.h"
#include "ui/numbers/NumberTexts.h"

class CStockAttr;

constexpr UINT IDS_UNIT_DOLLARS = 41055;          // 元
constexpr UINT IDS_UNIT_SHEETS = 41059;           // 張
constexpr UINT IDS_UNIT_CONTRACTS = 41061;        // 口
constexpr UINT IDS_UNIT_HUNDRED_MILLION = 41062;  // 億
constexpr UINT IDS_UNIT_PERCENT = 41063;          // %
constexpr UINT IDS_UNIT_SHARES = 41067;           // 股
constexpr UINT IDS_UNIT_MILLION_MILLION = 41115;  // 兆
constexpr UINT IDS_UNIT_COMPANIES = 41147;        // 家
constexpr UINT IDS_UNIT_TEN_THOUSAND = 41167;     // 萬
constexpr UINT IDS_UNIT_PERSONS = 41168;          // 人
constexpr UINT IDS_UNIT_HANDS = 41170;            // 手

// Formats a volume in the symbol's unit. An index counts money, in a unit that depends on `highest`, the highest volume
// in the chart. `lotSize`: how many shares a volume of 1 stands for. For the volumes of a quote, this is
// GetSharesPerCountedUnit.
CString FormatSymbolVolume(const CStockAttr& symbol, double volume, double highest, int lotSize);
CString FormatSymbolScaleValue(const CStockAttr& symbol, double volume, const ScaleMarks& marks);
CString GetVolumeUnitTextByValue(const CStockAttr& symbol, double highest);

// FormatVolumeNumber writes a volume for a spreadsheet: in full, and in one unit for all volumes of the symbol.
CString FormatVolumeNumber(const CStockAttr& symbol, double volume, int lotSize);
CString GetVolumeNumberUnit(const CStockAttr& symbol);
CString WithUnit(cstr heading, cstr unit);  // such as "成交量(張)"; the plain heading if there is no unit
