// Option products that the user may see, and the symbols that go with them.
#pragma once

#include "market/OptionCatalog.h"

// The market's products that are not hidden and whose exchange the login grants, in the order of their table.
std::vector<OptionProduct> GetAllowedProducts();

// A product is remembered as "category,group,symbol".
CString FormatProductText(const OptionProduct& product);

// The product of today for a remembered text: its own, else the first of its group, of its category, or of all. Null
// without products.
const OptionProduct* NormaliseProductText(const std::vector<OptionProduct>& products, cstr text);

bool IsOptionProduct(cstr symbol);  // listed in the catalogue, and not hidden
bool HasUnderlying(cstr product, cstr symbol);
CString FindProductOfUnderlying(cstr symbol);  // the first product; empty: none

// The futures against which a product's arbitrage may be reckoned.
std::vector<CString> GetArbitrageContracts(cstr product);

// "FITXN*1.TF" and "03" give "FITXN03.TF". Empty for an ID that has no place for a month.
CString GetMonthFuturesID(cstr related, cstr month);
