#pragma once

#include "panekit/tools/drawings/ToolData.h"

// The drawings that a chart shows of one symbol, oldest first, and what the user is doing with them.
class CDrawingList {
public:
    // Reads the drawings anew if the symbol or the store has changed since last time. That ends the selection, and
    // another symbol the preview; when another window has drawn, it goes on.
    void Follow(cstr symbol, cstr store);
    cstr WriteStore();  // the store with the drawings as they are now

    int GetCount() const { return static_cast<int>(m_drawings.size()); }
    const std::vector<ToolData>& GetAll() const { return m_drawings; }
    void Add(const ToolData& drawing);  // adds the drawing unless an equal one is there
    void Remove(int index);
    void RemoveAll();

    std::optional<int> GetSelection() const { return m_selection; }
    void Select(std::optional<int> index) { m_selection = index; }

    // A preview is shown in the place of a drawing, or at GetCount() as a new one, until it is kept or dropped.
    void SetPreview(int index, ToolData drawing) { m_preview = {index, std::move(drawing)}; }
    bool HasPreview() const { return m_preview.has_value(); }
    void ChangePreview(ToolData drawing) { m_preview->drawing = std::move(drawing); }
    void KeepPreview();
    void DropPreview() { m_preview.reset(); }
    int GetShownCount() const { return std::max(GetCount(), m_preview ? m_preview->index + 1 : 0); }
    const ToolData& GetShown(int index) const;

private:
    struct Preview {
        int index;
        ToolData drawing;
    };

    void EndEditing();

    CString m_symbol;
    CString m_store;
    std::vector<ToolData> m_drawings;
    std::optional<int> m_selection;
    std::optional<Preview> m_preview;
};
