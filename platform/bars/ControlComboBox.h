#pragma once

#include "platform/bars/ControlEdit.h"

class CDropDownHook;
class CXTPControlComboBoxList;

// A field with a list that drops down. The list never takes the focus, so typing goes on while it is open.
// Choosing a row executes the control.
class CXTPControlComboBox : public CXTPControlEdit {
public:
    enum class Kind { PickList, Editable };

    static constexpr int thumbWidth = 24;

    explicit CXTPControlComboBox(Kind kind = Kind::PickList);
    ~CXTPControlComboBox() override;

    // Rows. An open list follows the changes.
    int AddString(cstr text, LPARAM data = 0);
    void DeleteString(int index);
    void ResetContent();
    int GetCount() const { return static_cast<int>(m_items.size()); }
    CString GetListBoxText(int index) const;
    LPARAM GetItemData(int index) const;
    void SetItemData(int index, LPARAM data);
    int FindStringExact(cstr text) const;  // -1: none
    int GetCurSel() const { return m_current; }
    void SetCurSel(int index);  // -1: none. An editable field shows the row's text

    // The list
    void SetDropDownItemCount(int rows) { m_mostRows = rows; }
    void SetDropDownWidth(int width) { m_listWidth = width; }  // at least as wide as the field and as its rows
    int GetDropDownHeight() const { return m_listHeight; }
    void AllowResizing(int listHeight);  // by its bottom edge; a height of 0 or less: as the rows need
    BOOL GetDroppedState() const;
    void ShowDropDown(BOOL show = TRUE);
    CWnd* GetListBoxCtrl() const;

    CString GetEditText() const override;
    KeyResult OnHookKeyDown(UINT key) override;
    void OnAdded() override;
    void SetRect(const CRect& rect) override;
    void Draw(CDC* dc) override;
    bool OnPress(CPoint point) override;

protected:
    virtual void OnDropDown() {}  // the user is about to open the list
    virtual void OnListResized() {}
    virtual bool IsRowSelectable(int /*index*/) const { return true; }
    virtual void DrawRow(CDC& dc, int index, const CRect& rect);  // ground, font and text colour are set
    virtual void OnRowChosen(int index);  // the list has closed; the base selects it and executes

    void OnKillFocus(CWnd* next) override;
    bool IsActive() const override { return HasFocus() || GetDroppedState(); }
    CRect GetTextRect() const override;

private:
    friend class CXTPControlComboBoxList;

    struct Item {
        CString text;
        LPARAM data = 0;
    };

    bool Has(int index) const { return index >= 0 && index < GetCount(); }
    void OnRowsChanged();
    void Choose(int index);
    bool WatchInput(const MSG& message);
    bool OnListKey(UINT key);

    Kind m_kind;
    std::vector<Item> m_items;
    int m_current = -1;
    int m_mostRows = 16;
    int m_listWidth = 0;
    int m_listHeight = 0;
    bool m_resizable = false;
    bool m_fitPending = false;
    std::unique_ptr<CXTPControlComboBoxList> m_list;
    std::unique_ptr<CDropDownHook> m_hook;  // while the list is open
};
