#pragma once

#include "platform/core/String.h"

#include <memory>

class IAttrSet;

namespace pugi {
class xml_document;
class xml_node;
}  // namespace pugi

pugi::xml_node ElementOf(const IAttrSet& set);

// Keeps the attributes and children of an element that this version does not know, so that they are not lost when it is
// saved.
class CUnknownParts {
public:
    using Names = std::initializer_list<std::string_view>;

    void Take(const pugi::xml_node& element, Names knownAttributes, Names knownChildren = {});
    void WriteTo(pugi::xml_node element) const;
    std::vector<CString> GetChildNames() const;

private:
    std::shared_ptr<const pugi::xml_document> m_parts;  // the parts that this version does not know; null: none
};
