// Moving values between a dialog's members and its controls: one line for each in DoDataExchange.
//
//     DDX_Text(exchange, IDC_SECONDS, m_seconds);
//     DDV_MinMaxInt(exchange, m_seconds, 3, 180);  // concerns the control of the line before
#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

class CWnd;

class CDataExchange {
public:
    CDataExchange(CWnd& dialog, BOOL saveAndValidate)
        : m_pDlgWnd(&dialog)
        , m_bSaveAndValidate(saveAndValidate)
    {
    }

    // PrepareCtrl returns the control for the next exchange. Null if it is missing, or if an earlier exchange has
    // failed, so that all further ones are skipped.
    CWnd* PrepareCtrl(int id);
    CWnd* GetLastControl() const;
    // Shows the message, unless it is empty, then marks the last control and gives it the focus.
    void Fail(cstr message = "");
    bool HasFailed() const { return m_failed; }

    CWnd* const m_pDlgWnd;
    const BOOL m_bSaveAndValidate;

private:
    int m_lastId = 0;
    bool m_failed = false;
};

// Refuses an entry that a dialog checks outside DoDataExchange: shows the message, marks the control and gives it the
// focus.
void RefuseEntry(CWnd& dialog, int controlId, cstr message);

// Connects `control` with the dialog's control `id`: at the first call it takes over the window that the template has
// made.
void DDX_Control(CDataExchange* exchange, int id, CWnd& control);

void DDX_Text(CDataExchange* exchange, int id, CString& value);
void DDX_Text(CDataExchange* exchange, int id, int& value);
void DDX_Text(CDataExchange* exchange, int id, double& value);
void DDX_Check(CDataExchange* exchange, int id, int& value);
void DDX_Check(CDataExchange* exchange, int id, bool& value);
// Exchanges which radio button of a set is chosen. `index` counts within the set; -1: none is chosen.
void DDX_Radio(CDataExchange* exchange, int firstId, int& index);
void DDX_CBIndex(CDataExchange* exchange, int id, int& index);

void DDV_MinMaxInt(CDataExchange* exchange, int value, int lowest, int highest);
