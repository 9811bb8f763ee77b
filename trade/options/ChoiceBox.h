#pragma once

#include "ui/widgets/VELCustomizeComboBox.h"

// A drop-down list above the option table, with an id for each item.
class CChoiceBox : public CVELCustomizeComboBox {
public:
    struct Item {
        CString id;
        CString text;
    };

    void SetItems(std::vector<Item> items, cstr chosenId);  // chooses nothing if no item has the id `chosenId`
    CString GetChosenId() const;                            // empty if nothing is chosen

private:
    std::vector<Item> m_items;
};
