#pragma once

#include "modules/quotes/QuoteTypes.h"

struct OptionProduct {
    CString categoryCode;
    CString category;
    CString group;
    CString name;
    CString symbol;
    bool isHidden = false;
};

// COptionCatalog: the option products with their categories and groups. All results have the order of the quote
// module's table.
class COptionCatalog {
public:
    COptionCatalog();  // reads the products from the quote module
    explicit COptionCatalog(const TextTable& rows);

    const OptionProduct* FindOptionProductInfo(cstr symbol) const;  // finds hidden products, too
    // returns one product for each category, the first in the table
    std::vector<OptionProduct> GetOptionProductCategories() const;
    std::vector<CString> GetOptionProductGroups(cstr category) const;
    std::vector<OptionProduct> GetOptionProducts(cstr category, cstr group) const;

private:
    std::vector<OptionProduct> m_products;
};
