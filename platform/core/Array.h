#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

#include <vector>

// CArray: a vector with int positions, the type that the interfaces between folders use. GetAt and RemoveAt check them.
template <class T>
class CArray : public std::vector<T> {
public:
    using std::vector<T>::vector;
    CArray(std::vector<T> items)
        : std::vector<T>(std::move(items))
    {
    }

    int GetSize() const { return static_cast<int>(this->size()); }
    bool IsEmpty() const { return this->empty(); }
    const T& GetAt(int index) const { return this->at(index); }

    void SetSize(int size) { this->resize(size); }
    void RemoveAll() { this->clear(); }

    // Appends an item and returns its position.
    int Add(T item)
    {
        this->push_back(std::move(item));
        return GetSize() - 1;
    }

    void RemoveAt(int index)
    {
        GetAt(index);
        this->erase(this->begin() + index);
    }
};

using CByteArray = CArray<BYTE>;
using CUIntArray = CArray<UINT>;
using CStringArray = CArray<CString>;
