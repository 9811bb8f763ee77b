#include "platform/core/Object.h"

#include <algorithm>
#include <vector>

namespace {

// Filled before main() and only read afterwards.
std::vector<const CRuntimeClass*>& Classes()
{
    static std::vector<const CRuntimeClass*> classes;
    return classes;
}

template <class Predicate>
const CRuntimeClass* FindClass(Predicate matches)
{
    const auto found = std::ranges::find_if(Classes(), matches);
    return found == Classes().end() ? nullptr : *found;
}

}  // namespace

const CRuntimeClass* CObject::GetRuntimeClass() const
{
    return FindClass([this](const CRuntimeClass* known) { return *known->type == typeid(*this); });
}

const CRuntimeClass* CRuntimeClass::FromName(std::string_view name)
{
    return FindClass([name](const CRuntimeClass* known) { return known->name == name; });
}

void CRuntimeClass::Register() const
{
    Classes().push_back(this);
}
