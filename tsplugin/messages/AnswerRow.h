#pragma once

#include "tsplugin/messages/Conversions.h"

#include <array>
#include <functional>
#include <pugixml.hpp>

namespace Ts {

// Attribute: the name of an XML attribute, with a hash by which CAnswerRow finds its value quickly.
struct Attribute {
    constexpr Attribute(const char* text)
    {
        std::size_t length = 0;
        for (; text[length] != '\0'; ++length)
            place = static_cast<std::uint8_t>(place * 37 + text[length]);
        name = {text, length};
    }

    View name;
    std::uint8_t place = 0;
};

// A Row or Subrow element. Its attributes are stored by hash, since the tables read each of them several times.
class CAnswerRow {
public:
    // Reads the element's attributes. Throws std::length_error when it has more than any page gives.
    explicit CAnswerRow(pugi::xml_node element);

    // The text of an attribute; empty when the row lacks it.
    View operator[](const Attribute& attribute) const { return m_slots[PlaceOf(attribute)].value; }
    bool Has(const Attribute& attribute) const { return !m_slots[PlaceOf(attribute)].name.empty(); }
    void Set(const Attribute& attribute, View value) { m_slots[PlaceOf(attribute)] = {attribute.name, value}; }

    template <class Use>
    void ForEachDetail(Use use) const
    {
        for (const pugi::xml_node detail : m_element.children("Detail")) {
            for (const pugi::xml_node subrow : detail.children("Subrow"))
                use(CAnswerRow(subrow));
        }
    }

private:
    struct Slot {
        View name, value;
    };

    std::uint8_t PlaceOf(const Attribute& attribute) const
    {
        std::uint8_t place = attribute.place;
        while (!m_slots[place].name.empty() && m_slots[place].name != attribute.name)
            ++place;
        return place;
    }

    pugi::xml_node m_element;
    std::array<Slot, 256> m_slots;
};

// CValue: how one field of the result is made from a row of the answer. "Price" copies that attribute, {SideToCode,
// "BS"} converts one, {} stays empty.
class CValue {
public:
    CValue()
        : CValue("")
    {
    }
    CValue(const char* attribute)
        : m_source(attribute)
    {
    }

    template <class... Views, class... Names>
    CValue(CString (*convert)(View, Views...), const char* source, Names... others)
        : m_source(source)
        , m_derive([convert, first = m_source, ... rest = Attribute(others)](const CAnswerRow& row) {
            return convert(row[first], row[rest]...);
        })
    {
    }

    explicit CValue(std::function<CString(const CAnswerRow&)> derive)
        : m_source("")
        , m_derive(std::move(derive))
    {
    }

    CString Of(const CAnswerRow& row) const { return m_derive ? m_derive(row) : CString(row[m_source]); }
    bool IsGivenBy(const CAnswerRow& row) const { return !row[m_source].empty(); }

private:
    Attribute m_source;
    std::function<CString(const CAnswerRow&)> m_derive;
};

}  // namespace Ts
