#include "simulator/pages/Form.h"

#include "platform/core/Encoding.h"
#include "protocol/envelope/Texts.h"

#include <pugixml.hpp>

namespace Pages {
namespace {

template <class Value>
Value Required(std::optional<Value> value)
{
    return value ? *value : throw PageError::Malformed();
}

CValues ValuesOf(pugi::xml_node row)
{
    constexpr std::size_t mostValues = 64;
    std::vector<CString> values{row.attribute("aid").value()};
    while (values.size() < mostValues) {
        const pugi::xml_attribute value = row.attribute(fmt::format("p{}", values.size() - 1).c_str());
        if (!value)
            break;
        values.emplace_back(value.value());
    }
    return CValues(std::move(values));
}

}  // namespace

PageError PageError::Of(Broker::Refusal refusal)
{
    return {std::to_string(static_cast<int>(refusal)), Broker::RefusalText(refusal)};
}

int CValues::Number(std::size_t position) const
{
    return Required(ParseNumber<int>(Text(position)));
}

Broker::Price CValues::Price(std::size_t position) const
{
    return Text(position).empty() ? 0 : Broker::ToPrice(Required(ParseNumber<double>(Text(position))));
}

CValues CValues::WithoutSpare() const
{
    std::vector<CString> values = m_values;
    if (values.size() > 1)
        values.erase(values.begin() + 1);
    return CValues(std::move(values));
}

CForm::CForm(std::string_view body)
{
    for (cstr field : Split(body, '&')) {
        if (const int sign = field.Find('='); sign > 0)
            m_fields.try_emplace(field.Left(sign), FromBig5(Ts::UrlDecode(field.Mid(sign + 1))));
    }
}

CString CForm::operator[](cstr name) const
{
    const auto found = m_fields.find(name);
    return found != m_fields.end() ? found->second : CString();
}

bool CForm::HasZeroByte() const
{
    return std::ranges::any_of(m_fields, [](const auto& field) { return field.second.find('\0') != CString::npos; });
}

CValues CForm::OneRow() const
{
    std::vector<CString> values;
    for (CString name = "p0"; m_fields.contains(name); name = fmt::format("p{}", values.size()))
        values.push_back(m_fields.at(name));
    return CValues(std::move(values));
}

std::vector<CValues> CForm::SeveralRows() const
{
    const CValues fields = OneRow();
    std::vector<CValues> rows;
    for (int i = 1; i <= fields.Number(0); ++i) {
        if (fields.Text(i).empty())
            throw PageError::Malformed();
        rows.emplace_back(Split(fields.Text(i), '|'));
    }
    return rows;
}

std::vector<RowGroup> CForm::Groups() const
{
    pugi::xml_document document;
    if (!document.load_string((*this)["p0"].c_str()))
        throw PageError::Malformed();
    std::vector<RowGroup> groups;
    for (const pugi::xml_node data : document.child("Result").children("Data")) {
        groups.push_back({data.attribute("id").value(), data.attribute("mk").value()});
        for (const pugi::xml_node row : data.children("Row"))
            groups.back().rows.push_back(ValuesOf(row));
    }
    return groups;
}

}  // namespace Pages
