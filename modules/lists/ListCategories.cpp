/*
 * Builds the categories from which a symbol list is chosen, and finds the place of a list in them.
 * The lists become CListIDs that carry a name but no symbols. FindListPlace searches the vector it
 * is given, so its indexes are good only for that vector.
 */
#include "modules/lists/ListCategories.h"

#include "modules/lists/SymbolListMgr.h"
#include "modules/utility/TextUtil.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_MY_LISTS = 46001;     // 我的商品組合
constexpr UINT IDS_MY_HOLDINGS = 46004;  // 我的庫存股

CListID Named(ListType type, cstr id, cstr name)
{
    CListID list(type, id);
    list.SetNameAndList(name, "");
    return list;
}

ListCategory CategoryOf(const CVELSymbolListMgr& lists, ListType type, UINT nameId)
{
    ListCategory category{LoadString(nameId)};
    for (const CSymbolList& list : lists.GetLists(type))
        category.lists.push_back(Named(type, list.id, list.name));
    return category;
}

ListCategory CategoryOf(const SymbolGroup& groups, ListType type)
{
    ListCategory category{groups.name};
    // The ID joins both levels with a comma, as in "CAT,GRP"; AreInOneCategory later takes the
    // first part off again.
    for (const SymbolGroup& group : groups.groups)
        category.lists.push_back(Named(type, groups.id + "," + group.id, group.name));
    return category;
}

bool AreInOneCategory(const CListID& a, const CListID& b)
{
    // One group type can have several categories, so the part before the comma must match too:
    // "CAT,A" and "cat,B" belong together, "CAT,A" and "DOG,A" don't.
    return a.GetType() == b.GetType()
           && (!a.IsGroup() || EqualsNoCase(GetSubstringBefore(a.GetID(), ","), GetSubstringBefore(b.GetID(), ",")));
}

}  // namespace

std::vector<ListCategory> GetListCategories(const CVELSymbolListMgr& lists, Rankings rankings)
{
    // This category skips the check for emptiness in `add`, so it stays at index 0, which
    // FindListPlace returns for the default list.
    std::vector<ListCategory> categories{CategoryOf(lists, ListType::User, IDS_MY_LISTS)};
    const auto add = [&](ListCategory category) {
        if (!category.lists.empty())
            categories.push_back(std::move(category));
    };
    add(CategoryOf(lists, ListType::Holdings, IDS_MY_HOLDINGS));
    for (const ListType type : {ListType::Group, ListType::Special, ListType::Group105}) {
        if (type == ListType::Special && rankings == Rankings::No)
            continue;
        for (const SymbolGroup& groups : lists.GetGroups(GroupClassOf(type)))
            add(CategoryOf(groups, type));
    }
    return categories;
}

ListPlace FindListPlace(const std::vector<ListCategory>& categories, const CVELSymbolListMgr& lists, const CListID& id)
{
    if (id.GetType() == ListType::Default)
        return {0, lists.GetDefaultListIdx()};
    for (int category = 0; category < std::ssize(categories); ++category) {
        const std::vector<CListID>& members = categories[category].lists;
        // The first member can stand for its category, since the others share its type and, for
        // groups, the first part of its ID.
        if (members.empty() || !AreInOneCategory(members.front(), id))
            continue;
        const auto found =
            std::ranges::find_if(members, [&](const CListID& list) { return EqualsNoCase(list.GetID(), id.GetID()); });
        return {category, found == members.end() ? -1 : static_cast<int>(found - members.begin())};
    }
    return {};
}
