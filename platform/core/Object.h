// Makes objects of classes that files and tables name by text.
#pragma once

#include <memory>
#include <string_view>

struct CRuntimeClass;

class CObject {
public:
    virtual ~CObject() = default;

    template <class T>
    bool IsKindOf() const
    {
        return dynamic_cast<const T*>(this) != nullptr;
    }
};

struct CRuntimeClass {
    // Null for an unknown name.
    static const CRuntimeClass* FromName(std::string_view name);

    // CreateObject makes an object of this class; null when the class is not a T.
    template <class T = CObject>
    std::unique_ptr<T> CreateObject() const
    {
        std::unique_ptr<CObject> object = make();
        return std::unique_ptr<T>(object->IsKindOf<T>() ? dynamic_cast<T*>(object.release()) : nullptr);
    }

    std::string_view name;
    std::unique_ptr<CObject> (*make)();

protected:
    void Register() const;
};

// Registers a class under its name. Write in the class's source:
//     static const MadeByName<CTickChartWnd> byName{"CTickChartWnd"};
template <class T>
struct MadeByName : CRuntimeClass {
    explicit MadeByName(std::string_view className)
        : CRuntimeClass{className, []() -> std::unique_ptr<CObject> { return std::make_unique<T>(); }}
    {
        Register();
    }
    MadeByName(const MadeByName&) = delete;
};

// CreateObject makes an object of the class with that name; null for an unknown name, and when the class is not a T.
template <class T = CObject>
std::unique_ptr<T> CreateObject(std::string_view className)
{
    const CRuntimeClass* found = CRuntimeClass::FromName(className);
    return found ? found->CreateObject<T>() : nullptr;
}
