#pragma once

#include "platform/bars/ControlEdit.h"

class CDropDownHook;
class CMessageHook;
class CXTPControlComboBoxList;

// A field with a list that drops down. The list never takes the focus, so typing goes on while it is open.
// Choosing a row executes the control; in a pick list only a row that is not selected yet.
class CXTPControlComboBox : public CXTPControlEdit {
public:
    enum class Kind { PickList, Editable };

    static constexpr int thumbWidth = 24;

    explicit CXTPControlComboBox(Kind kind = Kind::PickList);
    ~CXTPControlComboBox() override;

    // Adds a row and returns its index. Changes of the rows also show in an open list.
    int AddString(cstr text, LPARAM data = 0);
    void DeleteString(int index);
    void ResetContent();
    int GetCount() const { return static_cast<int>(m_items.size()); }
    CString GetListBoxText(int index) const;
    LPARAM GetItemData(int index) const;
    void SetItemData(int index, LPARAM data);
    int FindStringExact(cstr text) const;  // returns the index of the row with this text; -1: there is none
    int GetCurSel() const { return m_current; }
    void SetCurSel(int index);  // selects a row, and shows its text in an editable field; -1: selects none

    void SetDropDownItemCount(int rows) { m_mostRows = rows; }
    // Sets the width of the open list, which is at least as wide as the field and its rows.
    void SetDropDownWidth(int width) { m_listWidth = width; }
    int GetDropDownHeight() const { return m_listHeight; }
    // The user can drag the list's bottom edge. The list is `listHeight` high at first or, for 0 or less, as high as
    // its rows.
    void AllowResizing(int listHeight);
    BOOL GetDroppedState() const;
    // With OpenedBy::Typing a press elsewhere does its work as well, when it closes the list.
    enum class OpenedBy { User, Typing };
    void ShowDropDown(BOOL show = TRUE, OpenedBy by = OpenedBy::User);
    CWnd* GetListBoxCtrl() const;

    CString GetEditText() const override;
    KeyResult OnHookKeyDown(UINT key) override;
    void OnAdded() override;
    void SetRect(const CRect& rect) override;
    void Draw(CDC* dc) override;
    bool OnPress(CPoint point) override;

protected:
    virtual void OnDropDown() {}  // called when the user is about to open the list
    virtual void OnListResized() {}
    virtual bool IsRowSelectable(int /*index*/) const { return true; }
    // Draws a row of the list. Its background is drawn already, and font and text colour are set.
    virtual void DrawRow(CDC& dc, int index, const CRect& rect);
    // Called when the list has closed; by default selects the row and executes the control.
    virtual void OnRowChosen(int index);

    void OnEditChanged() override;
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
    bool OnPressOutside(CPoint screen, OpenedBy by);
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
    std::unique_ptr<CDropDownHook> m_outsidePresses;  // null while the list is closed
    std::unique_ptr<CMessageHook> m_input;            // watches all input while the list is open
};
