/*
 * Answers questions about option products from the catalogue, the login rights and the info
 * tables, and turns a product into its stored text and back. The functions share no state: each
 * builds the catalogue or rights object that it needs and drops it on return. Results are
 * therefore copies, except in NormaliseProductText, whose pointer leads into the caller's vector
 * and is valid only as long as that is unchanged.
 */
#include "trade/options/OptionProducts.h"

#include "market/LoginRights.h"
#include "market/RelatedSymbols.h"
#include "modules/records/StockKey.h"

namespace {

constexpr std::size_t MONTH_DIGITS = 2;

}  // namespace

std::vector<OptionProduct> GetAllowedProducts()
{
    CLoginRights rights;
    rights.Load();
    const COptionCatalog catalog;
    std::vector<OptionProduct> products;
    for (const OptionProduct& category : catalog.GetOptionProductCategories()) {
        // Rights are checked once per category, so a refused category is skipped with all its
        // groups.
        if (!rights.IsAnyExchAuthorized(category.categoryCode))
            continue;
        for (cstr group : catalog.GetOptionProductGroups(category.category))
            std::ranges::move(catalog.GetOptionProducts(category.category, group), std::back_inserter(products));
    }
    return products;
}

std::vector<OptionProduct> GetProductsOfGroupOf(cstr product)
{
    const COptionCatalog catalog;
    const OptionProduct* own = catalog.FindOptionProductInfo(product);
    return own ? catalog.GetOptionProducts(own->category, own->group) : std::vector<OptionProduct>();
}

CString FormatProductText(const OptionProduct& product)
{
    return Join({product.category, product.group, product.symbol}, ",");
}

const OptionProduct* NormaliseProductText(const std::vector<OptionProduct>& products, cstr text)
{
    // Without a comma both positions are npos, and with a single comma they are equal. Either way
    // the text can't be split into three parts, and the first product is used.
    const std::size_t first = text.find(','), last = text.rfind(',');
    if (products.empty() || first == last)
        return products.empty() ? nullptr : &products.front();
    CString category = text.substr(0, first);
    const CString group = text.substr(first + 1, last - first - 1), symbol = text.substr(last + 1);

    // Looks the group up in all products: it may have moved to another category since the text was stored.
    for (const OptionProduct& product : products) {
        if (EqualsNoCase(product.group, group))
            category = product.category;
    }
    // Scores a product: 3 for the same one, 2 for its group, 1 for its category, 0 for no match.
    // The group counts only within the category found above.
    const auto likeness = [&](const OptionProduct& product) {
        if (!EqualsNoCase(product.category, category))
            return 0;
        return !EqualsNoCase(product.group, group) ? 1 : (EqualsNoCase(product.symbol, symbol) ? 3 : 2);
    };
    // max_element returns the first of equal scores: 0, 1, 2, 2 gives the third product. The list
    // isn't empty here, so there is an element to point to.
    return &*std::ranges::max_element(products, {}, likeness);
}

bool IsOptionProduct(cstr symbol)
{
    const COptionCatalog catalog;
    const OptionProduct* product = catalog.FindOptionProductInfo(ToUpper(symbol));
    return product && !product->isHidden;
}

bool HasUnderlying(cstr product, cstr symbol)
{
    return std::ranges::any_of(GetRelatedSymbolIDs(product, Relation::Underlying),
                               [&](cstr underlying) { return EqualsNoCase(underlying, symbol); });
}

CString FindProductOfUnderlying(cstr symbol)
{
    for (const OptionProduct& product : GetAllowedProducts()) {
        if (HasUnderlying(product.symbol, symbol))
            return product.symbol;
    }
    return {};
}

std::vector<CString> GetArbitrageContracts(cstr product)
{
    std::vector<CString> contracts;
    if (const TextRow* row = CStockKey::GetInfoStringArray(InfoTable::ArbitrageContracts, product)) {
        // The first column is not part of the result. Each later one may hold several ids: the
        // columns "A,B", "" and "C" give A, B, C.
        for (cstr list : *row | std::views::drop(1))
            std::ranges::move(Split(list, ',', EmptyParts::Skip), std::back_inserter(contracts));
    }
    return contracts;
}

CString GetMonthFuturesID(cstr related, cstr month)
{
    const std::size_t dot = related.find('.');
    // The month replaces the two characters before the first dot. In "FITXN*1.TF" the dot is at 7,
    // so the first 5 characters stay. With a dot below 2 the unsigned subtraction would wrap
    // round.
    if (month.empty() || dot == CString::npos || dot < MONTH_DIGITS)
        return {};
    return related.substr(0, dot - MONTH_DIGITS) + month + related.substr(dot);
}
