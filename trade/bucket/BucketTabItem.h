#pragma once

#include "modules/trade/logic/Order.h"

#include <list>

namespace pugi {
class xml_node;
}

// Product families, by the numbers used in the stored file.
namespace BucketType {
enum : int { Securities = 0, Derivatives = 1, Emerging = 2, SubBrokerage = 3, OddShares = 4, None = 5 };
}

int BucketTypeOf(int dealType);

// A named list of prepared orders. Tabs of the same instance and type are a group.
class CBucketTabItem {
public:
    static constexpr int mostOrders = 500;

    CString instance;  // name of the window that owns the tab
    int type = BucketType::None;
    CString name;
    CString key;
    bool isActive = false;  // true: the tab was the last one chosen in its group
    // true: orders stay in the tab after the broker has accepted them, to be sent again. This applies only while
    // `keeper` is logged in.
    bool keepsOrders = false;
    CString keeper;  // the user who has switched on keepsOrders

    bool Matches(cstr otherInstance, int otherType) const { return instance == otherInstance && type == otherType; }

    bool KeepsOrdersNow() const;

    // All orders of the tab, including those that can't be used now (see IsUsable).
    const std::list<COrder>& GetOrders() const { return m_orders; }
    const COrder* FindOrder(cstr orderKey) const;

    const COrder& AddOrder(COrder order);  // adds the order under a new bucketKey
    bool ReplaceOrder(const COrder& order);
    std::optional<COrder> TakeOrder(cstr orderKey);

    // Reads a "Tab" element. False when some of it was invalid and was left out.
    bool Read(pugi::xml_node element);
    void Write(pugi::xml_node element) const;

private:
    std::list<COrder> m_orders;
    int m_lastOrderNumber = 0;
};

CString NewGuidKey();  // returns a new unique key, for example "0A1B2C3D-0001-0a02-0A0B-0C0D0E0F1011"
