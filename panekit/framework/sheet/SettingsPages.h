// A settings sheet is built from a list of fields. Labels are string ids.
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
    std::vector<int> order;   // numbers of all rows, from top to bottom
    std::vector<int> ticked;  // numbers of the ticked rows, from top to bottom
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

// Returns the numbers from `first` to `last`, with the texts of consecutive string ids from `firstTextId` on.
ChoiceItems NumberedItems(int first, int last, UINT firstTextId);

// SettingField: a field of a settings page. It is stored only when the user changes it, so that a stored value which
// the field doesn't offer is kept.
struct SettingField {
    enum class Kind { Check, Choice, Number, Text, Symbol, List, Ordered, Font, Button };

    // Makes the field grey while the member `flag` is 0, or while `holds(data)` returns false.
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

    // Puts the field into the same row as the previous one. Fields in such rows are aligned in columns.
    SettingField Beside() &&
    {
        isBeside = true;
        return std::move(*this);
    }

    Kind kind;
    UINT labelId = 0;
    std::function<SettingValue(const CModeData&)> get = {};
    // stores what the user has entered into the settings; a Text field without `set` is read-only
    std::function<void(CModeData&, const SettingValue&)> set = {};
    // Returns the entries to choose from, for kinds Choice and Ordered. Called again after the user has pressed a
    // Button.
    std::function<ChoiceItems()> items = {};
    Range range = {};  // valid numbers, for kind Number
    int decimals = 0;  // decimals shown, for kind Number: with two decimals, 150 is shown as 1.50
    std::function<void(CWnd& page, CModeData&)> press = {};  // called when the user presses the button, for kind Button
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

// Up to three items are shown as radio buttons, more as a drop-down list. `member`: a number or a text.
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

// A list whose rows the user can tick and move; at least one stays ticked. Items missing in `order` come last. If
// `ticked` is empty, all are ticked.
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

SettingField FontField();  // three lists: font size, font for texts, font for digits
// A button at the end of the previous field's row.
SettingField ButtonField(UINT labelId, std::function<void(CWnd& page, CModeData&)> press);

struct SettingsPage {
    UINT captionId = 0;
    std::vector<SettingField> fields = {};
    // Makes a page with controls of its own, in place of one that is built from `fields`.
    std::function<std::unique_ptr<CModePropertyPage>()> makeOwnPage = {};
};

// Registers the settings pages of a window type. Without any, its settings command is disabled.
struct SettingsSheet {
    SettingsSheet(int mode, std::vector<SettingsPage> (*pages)());
};

bool HasSettingsPages(int mode);
std::vector<SettingsPage> GetSettingsPages(int mode);
