#pragma once

#include "platform/controls/DropDown.h"
#include "platform/controls/Edit.h"
#include "platform/controls/ListBox.h"

constexpr DWORD CBS_DROPDOWN = 2, CBS_DROPDOWNLIST = 3, CBS_TYPEMASK = 3, CBS_OWNERDRAWFIXED = 0x10, CBS_SORT = 0x100;
constexpr DWORD CBS_UPPERCASE = 0x2000;
// Every combo box behaves as if it had these two styles.
constexpr DWORD CBS_AUTOHSCROLL = 0x40, CBS_HASSTRINGS = 0x200;

constexpr int CBN_SELCHANGE = 1, CBN_SETFOCUS = 3, CBN_KILLFOCUS = 4, CBN_EDITCHANGE = 5, CBN_DROPDOWN = 7,
              CBN_CLOSEUP = 8;
constexpr int CBN_SELENDOK = 9, CBN_SELENDCANCEL = 10;
constexpr int CB_ERR = -1;

// CComboBox: a choice from a list that drops down. With CBS_DROPDOWN the user can also type. The closed box is as high
// as a text field if its height is 0, or large enough for a list.
class CComboBox : public CControl {
public:
    using CWnd::GetWindowText;
    CString GetWindowText() const override;

    // Items; these calls work like those of CListBox.
    int AddString(cstr text);
    int AddString(cstr text, DWORD_PTR data);
    int InsertString(int index, cstr text) { return m_list.InsertString(index, text); }
    int DeleteString(int index);
    void ResetContent();
    int GetCount() const { return m_list.GetCount(); }
    CString GetLBText(int index) const { return m_list.GetText(index); }
    void GetLBText(int index, CString& text) const { text = GetLBText(index); }
    DWORD_PTR GetItemData(int index) const { return m_list.GetItemData(index); }
    void SetItemData(int index, DWORD_PTR data) { m_list.SetItemData(index, data); }
    int FindString(int after, cstr start) const { return m_list.FindString(after, start); }
    int FindStringExact(int after, cstr text) const { return m_list.FindStringExact(after, text); }
    int FindItemData(DWORD_PTR data) const { return m_list.FindItemData(data); }

    int GetCurSel() const { return m_list.GetCurSel(); }
    int SetCurSel(int index);
    // chooses the next row after `after` that begins with `start`; if there is none, the choice stays
    int SelectString(int after, cstr start);

    // sets the height of the list's rows or, with an index of -1, of the closed box
    void SetItemHeight(int index, int height);
    int GetItemHeight(int index) const { return index < 0 ? GetClientRect().Height() : m_list.GetItemHeight(); }
    void ShowDropDown(BOOL show = TRUE);
    BOOL GetDroppedState() const { return m_dropDown.IsOpen(); }

    CListBox& GetListBox() { return m_list; }
    void LimitText(int big5Length) { m_edit.SetLimitText(big5Length); }

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    // Draws an item in the list. With ODS_COMBOBOXEDIT in `state` it draws the closed box, where `index` may be -1.
    virtual void DrawChoice(CDC& dc, int index, const CRect& rect, UINT state);

    void Paint(CDC& dc) override;
    BOOL PreCreateWindow(CREATESTRUCT& cs) override;
    void PreSubclassWindow() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    LRESULT OnGetDlgCode(WPARAM key, LPARAM);
    LRESULT OnSetText(WPARAM, LPARAM text);
    LRESULT OnSetFont(WPARAM, LPARAM);
    void OnWindowPosChanging(WINDOWPOS* position);
    void OnSize(UINT type, int cx, int cy);
    void OnEnable(BOOL enabled);
    void OnDestroy();
    void OnSetFocus(CWnd* old);
    void OnKillFocus(CWnd* next);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    void OnChar(UINT character, UINT repeat, UINT flags);
    void OnEditChange();
    void OnEditSetFocus();
    void OnEditKillFocus() { OnKillFocus(nullptr); }

private:
    class CList : public CListBox {
    public:
        explicit CList(CComboBox& combo)
            : m_combo(combo)
        {
        }

        using CListBox::RowAfterKey;

    private:
        void DrawItemContent(CDC& dc, int index, const CRect& rect) override;
        void Paint(CDC& dc) override;
        LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

        CComboBox& m_combo;
    };

    bool HandleListKey(UINT key);
    void MoveChoice(int index);
    void Accept(int index);
    void Cancel();
    CSize GetDroppedSize() const;

    CList m_list{*this};
    CEdit m_edit;
    CDropDown m_dropDown;
    int m_choiceBeforeDrop = -1;
    bool m_settingText = false;
};
