#pragma once

#include "platform/bars/ToolBar.h"

class CSymbolGroupSelector;
class CVELSymbolEditComboBox;
class CXTPControlComboBox;

// A tool bar of the main frame. It replaces some numbers in its resource by fields such as the symbol box, and knows
// which commands open menus.
class CVELToolBar : public CXTPToolBar {
public:
    // TextOption: whether a button has no text, or one beside or below its icon. The settings store these numbers.
    enum class TextOption { None, Beside, Below };

    CVELToolBar();
    ~CVELToolBar() override;

    void SetCommands(std::span<const UINT> ids, TextOption text);

    // Returns the bar's symbol box; null when it has none.
    CVELSymbolEditComboBox* GetSymbolBox() const;
    CSymbolGroupSelector* GetGroupSelector() const { return m_selector.get(); }

    void ShowPaneContent(int windowType);

    void OnCreateControl(CREATECONTROLSTRUCT& create) override;

private:
    void AddListGroup();
    void AddSymbolGroup();
    void AddContentGroup();
    void AddGroupButton(UINT id);
    int WidthOfCharacters(int count) const;

    TextOption m_textOption = TextOption::None;
    std::unique_ptr<CSymbolGroupSelector> m_selector;
};
