#pragma once

#include "platform/dialogs/Dialog.h"

// Lets the user choose any colour: in a field of shades beside a strip of hues, or by its three numbers.
class CColorDialog : public CDialog {
public:
    explicit CColorDialog(COLORREF color = 0, CWnd* parent = nullptr);

    COLORREF GetColor() const { return m_color; }

protected:
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Shade: the chosen colour by its hue, saturation and brightness, each from 0 to 1. The hue is kept even while the
    // colour is a grey, which has none.
    struct Shade {
        double hue = 0;
        double saturation = 0;
        double brightness = 0;
    };

    // Messages
    void OnPaint();
    void OnLButtonDown(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp(UINT, CPoint) { ReleaseCapture(); }
    void OnNumberTyped();

    static Shade ShadeOf(COLORREF color);
    static COLORREF ColorOf(Shade shade);

    COLORREF m_color;
    Shade m_shade;
    int m_draggedId = 0;
    bool m_showingNumbers = false;
};
