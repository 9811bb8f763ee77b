#include "platform/core/Object.h"

#include <algorithm>
#include <vector>

namespace {

// All registered classes. Filled before main() and only read afterwards.
std::vector<const CRuntimeClass*>& Classes()
{
    static std::vector<const CRuntimeClass*> classes;
    return classes;
}

}  // namespace

const CRuntimeClass* CRuntimeClass::FromName(std::string_view name)
{
    const auto found = std::ranges::find(Classes(), name, &CRuntimeClass::name);
    return found == Classes().end() ? nullptr : *found;
}

void CRuntimeClass::Register() const
{
    Classes().push_back(this);
}
