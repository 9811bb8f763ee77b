#include "market/OptionCatalog.h"

#include "modules/records/StockKey.h"

namespace {

enum Column : std::size_t { CategoryCode, Category, Group, Name, Symbol, Hidden };

}  // namespace

COptionCatalog::COptionCatalog()
    : COptionCatalog(CStockKey::GetInfoArray(InfoTable::OptionProducts))
{
}

COptionCatalog::COptionCatalog(const TextTable& rows)
{
    for (const TextRow& row : rows) {
        if (row.size() > Symbol)
            m_products.push_back({row[CategoryCode], row[Category], row[Group], row[Name], row[Symbol],
                                  row.size() > Hidden && ToInt(row[Hidden]) == 1});
    }
}

const OptionProduct* COptionCatalog::FindOptionProductInfo(cstr symbol) const
{
    const auto found = std::ranges::find(m_products, symbol, &OptionProduct::symbol);
    return found == m_products.end() ? nullptr : &*found;
}

std::vector<OptionProduct> COptionCatalog::GetOptionProductCategories() const
{
    std::vector<OptionProduct> firsts;
    for (const OptionProduct& product : m_products) {
        if (std::ranges::count(firsts, product.categoryCode, &OptionProduct::categoryCode) == 0)
            firsts.push_back(product);
    }
    return firsts;
}

std::vector<CString> COptionCatalog::GetOptionProductGroups(cstr category) const
{
    std::vector<CString> groups;
    for (const OptionProduct& product : m_products) {
        if (product.category == category && std::ranges::count(groups, product.group) == 0)
            groups.push_back(product.group);
    }
    return groups;
}

std::vector<OptionProduct> COptionCatalog::GetOptionProducts(cstr category, cstr group) const
{
    std::vector<OptionProduct> products = m_products;
    std::erase_if(products, [&](const OptionProduct& product) {
        return product.isHidden || product.category != category || product.group != group;
    });
    return products;
}
