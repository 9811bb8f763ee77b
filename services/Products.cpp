#include "services/Products.h"

#include "modules/xml/XmlDoc.h"

namespace {

bool IsInList(cstr list, cstr item)
{
    const std::vector<CString> items = Split(list, ',');
    return std::ranges::find(items, item) != items.end();
}

// ReadProduct reads a product and its options. Their prices, names and rights are three lists in the same order. The
// first price and name are for the product itself, the others for its options.
CECOrder ReadProduct(pugi::xml_node element)
{
    const auto text = [&](const char* name) { return CString(element.attribute(name).value()); };
    CECOrder product{text("ID"), text("IDList"), text("Display"), {}, {}, {}, text("StartDate"), text("EndDate"), {}};
    const std::vector<CString> costs = Split(text("Cost"), ';'), names = Split(text("SubDisplay"), ';'),
                               rights = Split(text("SubIDList"), ';');
    const auto at = [](const std::vector<CString>& items, std::size_t index) {
        return index < items.size() ? items[index] : CString();
    };
    product.Cost = at(costs, 0);
    product.SubDisplay = at(names, 0);
    for (std::size_t index = 1; index < costs.size(); ++index) {
        CECOrder option = product;
        option.options.clear();
        option.Cost = costs[index];
        option.SubDisplay = at(names, index);
        option.SubIDList = at(rights, index - 1);
        product.options.push_back(option);
    }
    return product;
}

bool Matches(const CECOrder& product, cstr id, cstr subId)
{
    return !id.empty() && IsInList(product.IDList, id) && (subId.empty() || IsInList(product.SubIDList, subId));
}

CString NameOf(const CECOrder& product)
{
    return product.SubDisplay.empty() ? product.Display : CString(product.Display + "(" + product.SubDisplay + ")");
}

}  // namespace

std::vector<CECOrder> ParseProductList(cstr xml)
{
    CXmlDoc document;
    std::vector<CECOrder> products;
    if (xml.empty() || !document.LoadString(xml))
        return products;
    const pugi::xml_node root = document.GetRoot();
    const pugi::xml_node center = document.GetRootNodeName() == "ECCenter" ? root : root.child("ECCenter");
    for (const pugi::xml_node group : center.children()) {
        const CString name = group.name();
        for (const pugi::xml_node element : group.children()) {
            if (name == "Exch" || name == "News")
                products.push_back(ReadProduct(element));
        }
    }
    return products;
}

CString GetProductDisplayName(const std::vector<CECOrder>& products, cstr id, cstr subId)
{
    for (const CECOrder& product : products) {
        if (Matches(product, id, subId))
            return NameOf(product);
        const auto option = std::ranges::find_if(
            product.options, [&](const CECOrder& candidate) { return Matches(candidate, id, subId); });
        if (option != product.options.end())
            return NameOf(*option);
    }
    return {};
}

std::optional<CTime> ExpiryOf(const LoginRight& right)
{
    constexpr int withTime = 12;
    const int date = ToInt(right.endDate.Left(8));
    if (!IsValidDate(date))
        return std::nullopt;
    return CTime(date, right.endDate.GetLength() == withTime ? ToInt(right.endDate.Right(4)) * 100 : 0);
}

std::map<CString, std::int64_t> GetSecondsToExpiry(const std::vector<CECOrder>& products,
                                                   const std::vector<LoginRight>& rights, CTime now)
{
    std::map<CString, std::int64_t> seconds;
    for (const LoginRight& right : rights) {
        const std::optional<CTime> expiry = ExpiryOf(right);
        const CString name = GetProductDisplayName(products, right.id, right.substitute);
        if (right.isInForce && expiry && !name.empty() && *expiry > now && *expiry - now <= SECONDS_PER_DAY)
            seconds[name] = *expiry - now;
    }
    return seconds;
}

std::vector<CString> GetExpiredNames(const std::vector<CECOrder>& products, const std::vector<LoginRight>& rights,
                                     CTime now)
{
    std::vector<CString> names;
    for (const LoginRight& right : rights) {
        const std::optional<CTime> expiry = ExpiryOf(right);
        const CString name = GetProductDisplayName(products, right.id, right.substitute);
        if (expiry && !name.empty() && *expiry <= now && std::ranges::count(names, name) == 0)
            names.push_back(name);
    }
    return names;
}
