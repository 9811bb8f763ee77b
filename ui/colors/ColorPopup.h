#pragma once

#include "platform/controls/Control.h"
#include "platform/controls/DropDown.h"

// Sent by controls with a colour palette to their parent, as events of WM_COMMAND.
constexpr int CPN_XT_SELENDOK = 10028, CPN_XT_SELENDCANCEL = 10029;

// A palette that drops down, with "more colours" at the end and, if wanted, a default at the beginning. It does not
// take the focus.
class CMyXTColorPopup : public CControl {
public:
    struct Offer {
        std::vector<COLORREF> palette;  // eight colours a row; empty: the program's first palette
        COLORREF current = CLR_NONE;
        std::optional<COLORREF> defaultColor;  // if set, a default is offered; choosing it returns CLR_DEFAULT
    };
    // called with the chosen colour; nullopt: the palette was closed without a choice
    using Answer = std::function<void(std::optional<COLORREF>)>;

    // Opens the palette below `place`, a part of the owner's client area.
    void Open(CWnd& owner, const CRect& place, Offer offer, Answer answer);
    void Cancel() { Close(std::nullopt); }
    bool IsOpen() const { return m_dropDown.IsOpen(); }

protected:
    void Paint(CDC& dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Items are numbered like the colours of the palette. The default comes before them, "more colours" after them.
    static constexpr int DEFAULT_ITEM = -1;

    // Messages
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);
    bool TakeKey(const MSG& message);

    int GetFirstItem() const { return m_offer.defaultColor ? DEFAULT_ITEM : 0; }
    int GetMoreItem() const { return static_cast<int>(m_offer.palette.size()); }
    CRect GetItemRect(int item) const;
    std::optional<int> HitTest(CPoint point) const;
    void Highlight(int item);
    void Choose(int item);
    void Close(std::optional<COLORREF> choice);
    Answer Hide();

    Offer m_offer;
    Answer m_answer;
    int m_highlighted = 0;
    CDropDown m_dropDown;
    std::unique_ptr<CMessageHook> m_keys;
};

// Draws a colour in a thin frame.
void DrawSwatch(CDC& dc, const CRect& rect, COLORREF color);
