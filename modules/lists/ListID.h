#pragma once

#include "platform/core/String.h"

class CVELSymbolListMgr;

// The numbers stand in page files.
enum class ListType {
    Default = 0,     // the user's default list; no ID
    User = 1,        // ID of a list of the user
    Group = 2,       // "category,group"
    Special = 3,     // "category,group"; its members follow one source symbol
    AllSymbols = 4,  // no ID
    Symbols = 5,     // the ID is the list: "2330.TW,2317.TW"
    Holdings = 6,    // ID of a list that a trade service fills
    Group101 = 7,    // "category,group"
    Group105 = 8,    // "category,group"
};

constexpr const char* FIRST_SYSTEM_LIST_ID = "KeloSYSLIST1";
constexpr const char* ALL_HOLDINGS_LIST_ID = "ALLMYSTOCKLISTS";

// 0 for lists that are no group.
int GroupClassOf(ListType type);

// Names a symbol list. It can also carry the list's name and symbols, so that a page takes its lists along.
class CListID {
public:
    CListID() = default;
    CListID(ListType type, cstr id) { SetData(type, id); }

    ListType GetType() const { return m_type; }
    cstr GetID() const { return m_id; }
    cstr GetName() const { return m_name; }
    cstr GetSymbolList() const { return m_type == ListType::Symbols ? m_id : m_symbols; }
    bool IsGroup() const { return GroupClassOf(m_type) != 0; }

    // `id` may still carry the type in front, as ToString writes it.
    void SetData(ListType type, cstr id);
    void SetNameAndList(cstr name, cstr symbols);
    void SetNameAndList(const CVELSymbolListMgr& lists);

    // "1,KeloSYSLIST1". A text that is refused changes nothing.
    CString ToString() const;
    bool FromString(cstr text);

    // "1,KeloSYSLIST1|name|2330.TW,2317.TW"
    CString ToStringForList() const;
    bool FromStringForList(cstr text);

    // Whether both name the same list.
    bool operator==(const CListID& other) const { return m_type == other.m_type && m_id == other.m_id; }

private:
    ListType m_type = ListType::Default;
    CString m_id;
    CString m_name;
    CString m_symbols;
};
