#pragma once

#include "panekit/tools/drawings/ToolData.h"

// The drawings that a chart shows of one symbol, oldest first, and what the user is doing with them.
class CDrawingList {
public:
    // Reads the drawings again if `symbol` or `store` has changed. This ends the selection. The preview ends only with
    // another symbol, not when another window has changed the store.
    void Follow(cstr symbol, cstr store);
    cstr WriteStore();  // returns the new text for the store

    int GetCount() const { return static_cast<int>(m_drawings.size()); }
    const std::vector<ToolData>& GetAll() const { return m_drawings; }
    void Add(const ToolData& drawing);  // does nothing if an equal drawing exists
    void Remove(int index);
    void RemoveAll();

    std::optional<int> GetSelection() const { return m_selection; }
    void Select(std::optional<int> index) { m_selection = index; }

    // Shows a changed drawing in place of drawing `index`, until KeepPreview or DropPreview. If `index` is GetCount(),
    // a new drawing is shown.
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
