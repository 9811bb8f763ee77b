// A settings sheet is described, not programmed. Labels are string numbers.
//
//     static std::vector<SettingsPage> TickPages()
//     {
//         using Data = CTickModeData;
//         return {{IDS_PAGE_GENERAL, {
//             SymbolField(IDS_SYMBOL, &Data::m_symbolID),
//             CheckField(IDS_ROTATE, &Data::m_rotate),
//             NumberField(IDS_SECONDS, &Data::m_cycleSecs, {3, 180}).When(&Data::m_rotate),
//             FontField(),
//         }}};
//     }
//     static const SettingsSheet sheet{PaneMode::Tick, TickPages};
#pragma once

#include "panekit/framework/ModeData.h"

#include <variant>

class CModePropertyPage;
class CWnd;

struct OrderedChoice {
    std::vector<int> order;   // all rows
    std::vector<int> ticked;  // the ticked rows, in the order of `order`
    bool operator==(const OrderedChoice&) const = default;
};

using SettingValue = std::variant<int, CString, CListID, OrderedChoice, CFontSize>;

struct ChoiceItem {
    ChoiceItem(int number, UINT textId);
    ChoiceItem(SettingValue itemValue, cstr itemText);

    SettingValue value;
    CString text;
};
using ChoiceItems = std::vector<ChoiceItem>;

// The numbers from `first` to `last`, named by strings that follow each other.
ChoiceItems NumberedItems(int first, int last, UINT firstTextId);

// SettingField: a row of a page. It is written only when the user changes it, so a stored value that it does not offer
// survives.
struct SettingField {
    enum class Kind { Check, Choice, Number, Text, Symbol, List, Ordered, Font, Button };

    // Grey unless the member is set, or unless `holds(const Data&)`.
    template <class Data, class T>
    SettingField When(T Data::*flag) &&
    {
        return std::move(*this).When<Data>([flag](const Data& data) { return static_cast<bool>(data.*flag); });
    }
    template <class Data, class Condition>
    SettingField When(Condition holds) &&
    {
        isEnabled = [holds](const CModeData& data) { return holds(static_cast<const Data&>(data)); };
        return std::move(*this);
    }

    // Puts the field into the row of the one before. The fields of such rows line up as a table.
    SettingField Beside() &&
    {
        isBeside = true;
        return std::move(*this);
    }

    Kind kind;
    UINT labelId = 0;
    std::function<SettingValue(const CModeData&)> get = {};
    std::function<void(CModeData&, const SettingValue&)> set = {};  // a Text without it is only shown
    std::function<ChoiceItems()> items = {};                        // Choice, Ordered; asked again after a Button
    Range range = {};                                               // Number
    int decimals = 0;                                               // Number: 150 with two is shown as 1.50
    std::function<void(CWnd& page, CModeData&)> press = {};         // Button
    std::function<bool(const CModeData&)> isEnabled = {};
    bool isBeside = false;
};

template <class Data, class T>
SettingField MemberField(SettingField::Kind kind, UINT labelId, T Data::*member)
{
    using Held = std::conditional_t<std::is_class_v<T>, T, int>;
    return {kind, labelId,
            [member](const CModeData& data) { return static_cast<Held>(static_cast<const Data&>(data).*member); },
            [member](CModeData& data, const SettingValue& value) {
                static_cast<Data&>(data).*member = static_cast<T>(std::get<Held>(value));
            }};
}

template <class Data, class T>
SettingField CheckField(UINT labelId, T Data::*member)
{
    return MemberField(SettingField::Kind::Check, labelId, member);
}

// Radio buttons for up to three items, else a drop-down list. The member is a number or a text.
template <class Data, class T>
SettingField ChoiceField(UINT labelId, T Data::*member, ChoiceItems items)
{
    SettingField field = MemberField(SettingField::Kind::Choice, labelId, member);
    field.items = [items] { return items; };
    return field;
}

template <class Data>
SettingField NumberField(UINT labelId, int Data::*member, Range range, int decimals = 0)
{
    SettingField field = MemberField(SettingField::Kind::Number, labelId, member);
    field.range = range;
    field.decimals = decimals;
    return field;
}

template <class Data>
SettingField TextField(UINT labelId, CString Data::*member)
{
    return MemberField(SettingField::Kind::Text, labelId, member);
}

template <class Data>
SettingField SymbolField(UINT labelId, CString Data::*member)
{
    return MemberField(SettingField::Kind::Symbol, labelId, member);
}

template <class Data>
SettingField ListField(UINT labelId, CListID Data::*member)
{
    return MemberField(SettingField::Kind::List, labelId, member);
}

// Rows to tick and to move; at least one stays ticked. Items that `order` lacks come last, no ticks at all mean all.
template <class Data, class Numbers>
SettingField OrderedField(UINT labelId, Numbers Data::*order, Numbers Data::*ticked, ChoiceItems items)
{
    return {SettingField::Kind::Ordered, labelId,
            [=](const CModeData& data) {
                return OrderedChoice{static_cast<const Data&>(data).*order, static_cast<const Data&>(data).*ticked};
            },
            [=](CModeData& data, const SettingValue& value) {
                const auto& choice = std::get<OrderedChoice>(value);
                (static_cast<Data&>(data).*order).assign(choice.order.begin(), choice.order.end());
                (static_cast<Data&>(data).*ticked).assign(choice.ticked.begin(), choice.ticked.end());
            },
            [items] { return items; }};
}

SettingField FontField();  // size and both faces
// Stands at the end of the row before it.
SettingField ButtonField(UINT labelId, std::function<void(CWnd& page, CModeData&)> press);

struct SettingsPage {
    UINT captionId = 0;
    std::vector<SettingField> fields = {};
    std::function<std::unique_ptr<CModePropertyPage>()> makeOwnPage = {};  // in place of captionId and fields
};

// Registers the pages of a window type. Without any, its settings command is grey.
struct SettingsSheet {
    SettingsSheet(int mode, std::vector<SettingsPage> (*pages)());
};

bool HasSettingsPages(int mode);
std::vector<SettingsPage> GetSettingsPages(int mode);
