#pragma once

#include "modules/trade/logic/Order.h"

#include <list>

namespace pugi {
class xml_node;
}

// The product families. The numbers stand in the file.
namespace BucketType {
enum : int { Securities = 0, Derivatives = 1, Emerging = 2, SubBrokerage = 3, OddShares = 4, None = 5 };
}

int BucketTypeOf(int dealType);

// A named list of prepared orders. Tabs of the same instance and type are a group.
class CBucketTabItem {
public:
    static constexpr int mostOrders = 500;

    CString instance;  // the window that the tab belongs to
    int type = BucketType::None;
    CString name;
    CString key;
    bool isActive = false;     // the tab of its group that was chosen last
    bool keepsOrders = false;  // accepted orders stay, to be sent again, while m_keeper trades
    CString keeper;            // the user who has chosen keepsOrders

    bool Matches(cstr otherInstance, int otherType) const { return instance == otherInstance && type == otherType; }

    bool KeepsOrdersNow() const;

    // All orders of the tab, usable now or not: see IsUsable.
    const std::list<COrder>& GetOrders() const { return m_orders; }
    const COrder* FindOrder(cstr orderKey) const;

    const COrder& AddOrder(COrder order);  // gives the order a new key
    bool ReplaceOrder(const COrder& order);
    std::optional<COrder> TakeOrder(cstr orderKey);

    // Reads a "Tab" element. False: something in it made no sense and was left out.
    bool Read(pugi::xml_node element);
    void Write(pugi::xml_node element) const;

private:
    std::list<COrder> m_orders;
    int m_lastOrderNumber = 0;
};

CString NewGuidKey();  // "0A1B2C3D-0001-0a02-0A0B-0C0D0E0F1011"
