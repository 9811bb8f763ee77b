#pragma once

#include "ui/widgets/VELCustomizeComboBox.h"

// A drop-down list above the option table that knows what its items stand for.
class CChoiceBox : public CVELCustomizeComboBox {
public:
    struct Item {
        CString id;
        CString text;
    };

    void SetItems(std::vector<Item> items, cstr chosenId);  // a `chosenId` without an item: none is chosen
    CString GetChosenId() const;                            // empty: none

private:
    std::vector<Item> m_items;
};
