#include "tsplugin/messages/AnswerRow.h"

namespace Ts {

CAnswerRow::CAnswerRow(pugi::xml_node element)
    : m_element(element)
{
    constexpr int mostAttributes = 200;  // fewer than the 256 slots, because a search ends only at a free slot
    int count = 0;
    for (pugi::xml_attribute attribute = element.first_attribute(); attribute; attribute = attribute.next_attribute()) {
        if (++count > mostAttributes)
            throw std::length_error("a row has too many attributes");
        Set(attribute.name(), attribute.value());
    }
}

}  // namespace Ts
