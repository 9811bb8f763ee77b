// Option products that the user may see, and the symbols that go with them.
#pragma once

#include "market/OptionCatalog.h"

// Lists the products that are not hidden and whose exchange the user may see, in the order of the market's table.
std::vector<OptionProduct> GetAllowedProducts();

// returns all products in the group of `product`; none if that is unknown
std::vector<OptionProduct> GetProductsOfGroupOf(cstr product);

// A product is remembered as "category,group,symbol".
CString FormatProductText(const OptionProduct& product);

// Finds the current product for a stored text: the same one, or else the first of its group, of its category, or of
// all. Null if there are no products.
const OptionProduct* NormaliseProductText(const std::vector<OptionProduct>& products, cstr text);

bool IsOptionProduct(cstr symbol);  // listed in the catalogue, and not hidden
bool HasUnderlying(cstr product, cstr symbol);
CString FindProductOfUnderlying(cstr symbol);  // the first product with this underlying; empty if there is none

// Returns the futures that can be used for the product's arbitrage columns.
std::vector<CString> GetArbitrageContracts(cstr product);

// Makes the id of one month's futures: "FITXN*1.TF" and "03" give "FITXN03.TF". Empty if `related` has no place for a
// month.
CString GetMonthFuturesID(cstr related, cstr month);
