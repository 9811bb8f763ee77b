#pragma once

#include "platform/core/String.h"

class CVELSymbolListMgr;

// The kinds of symbol lists. Page files store the numbers: never change one.
enum class ListType {
    Default = 0,     // the user's default list; no ID
    User = 1,        // one of the user's lists, by its ID
    Group = 2,       // a market group; ID "category,group"
    Special = 3,     // a ranking; ID "category,group"
    AllSymbols = 4,  // has no ID
    Symbols = 5,     // symbols that no list stores; the ID names them: "2330.TW,2317.TW"
    Holdings = 6,    // the holdings of an account, sent by a trade service
    Group101 = 7,    // a group of GroupClass::Further101; ID "category,group"
    Group105 = 8,    // a group of GroupClass::Further105; ID "category,group"
};

constexpr const char* FIRST_SYSTEM_LIST_ID = "KeloSYSLIST1";
constexpr const char* ALL_HOLDINGS_LIST_ID = "ALLMYSTOCKLISTS";

// Returns the GroupClass in which the quote module keeps the groups of this type. 0: lists of this type are no groups.
int GroupClassOf(ListType type);

// CListID identifies a symbol list. It can also contain the list's name and symbols, for pages that are exported with
// their lists.
class CListID {
public:
    CListID() = default;
    CListID(ListType type, cstr id) { SetData(type, id); }

    ListType GetType() const { return m_type; }
    cstr GetID() const { return m_id; }
    cstr GetName() const { return m_name; }
    cstr GetSymbolList() const { return m_type == ListType::Symbols ? m_id : m_symbols; }
    bool IsGroup() const { return GroupClassOf(m_type) != 0; }

    // Sets the type and ID of the list. `id` may start with the type, as in the result of ToString.
    void SetData(ListType type, cstr id);
    void SetNameAndList(cstr name, cstr symbols);
    void SetNameAndList(const CVELSymbolListMgr& lists);

    // The type and ID, such as "1,KeloSYSLIST1". FromString changes nothing when it refuses a text, such as one with so
    // many symbols that a pane would block the program.
    CString ToString() const;
    bool FromString(cstr text);

    // The type and ID with name and symbols: "1,KeloSYSLIST1|name|2330.TW,2317.TW".
    CString ToStringForList() const;
    bool FromStringForList(cstr text);

    // Compares type and ID only, not the name and symbols carried along.
    bool operator==(const CListID& other) const { return m_type == other.m_type && m_id == other.m_id; }

private:
    ListType m_type = ListType::Default;
    CString m_id;
    CString m_name;
    CString m_symbols;
};
