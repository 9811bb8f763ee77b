#pragma once

#include "app/settings/SysParam.h"
#include "platform/dialogs/Dialog.h"
#include "ui/colors/ColorListCtrl.h"

// A table of things to colour, with a sample in each style. OK saves the colours and tells every frame.
class CSelectColorDlg : public CDialog {
public:
    static constexpr UINT IDC_COLORS = 26089, IDC_DEFAULT = 1101, IDC_BY_TREND = 1102, IDC_BY_REVERSED_TREND = 1103;

protected:
    struct Row {
        int number = 0;
        CString name;
    };
    struct Subject {
        UINT captionId = 0;
        std::vector<Row> rows;
        UserColors SysParamValues::*stored = nullptr;
        int defaultColor = 0;  // the colour shown where the user has chosen none, as a number in the colour set
        bool mayFollowTrend = false;
    };

    CSelectColorDlg(Subject subject, CWnd* owner);

    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // CSamples: the table of names, each with a sample in every colour style. Column 1 is for style 0, since column 0
    // has the names.
    class CSamples : public CColorListCtrl {
    public:
        int m_defaultColor = 0;

    private:
        CString ColorToText(COLORREF color) const override { return std::to_string(color); }
        COLORREF TextToColor(cstr text) const override { return ParseNumber<COLORREF>(text).value_or(WHITE_OR_BLACK); }
        void DrawCell(CDC& dc, int index, int column, const CRect& cell) override;
    };

    void OnRowButton(UINT id);
    void AddRow(const Row& row);

    Subject m_subject;
    CSamples m_samples;
};

class CSelectFieldColorDlg : public CSelectColorDlg {
public:
    explicit CSelectFieldColorDlg(CWnd* owner);

private:
    static std::vector<Row> Fields();
};

// Colours symbols by the classes into which the market puts them.
class CSelectSymbolColorDlg : public CSelectColorDlg {
public:
    explicit CSelectSymbolColorDlg(CWnd* owner);

private:
    static std::vector<Row> SymbolClasses();
};
