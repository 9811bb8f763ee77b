#pragma once

#include "panekit/tools/drawings/ToolData.h"

// The drawings that a chart shows of one symbol, oldest first, and what the user is doing with them.
class CDrawingList {
public:
    // Reads the drawings of `symbol` from `store`, if either has changed. A drawing that the user is just changing
    // stays as he sees it, unless the symbol is another one.
    void Follow(cstr symbol, cstr store);
    cstr WriteStore();  // returns the new text for the store

    int GetCount() const { return static_cast<int>(m_drawings.size()); }
    const std::vector<ToolData>& GetAll() const { return m_drawings; }
    void Add(const ToolData& drawing);  // does nothing if an equal drawing exists, or MAX_DRAWINGS
    void Remove(int index);
    void RemoveAll();

    std::optional<int> GetSelection() const { return m_selection; }
    void Select(std::optional<int> index) { m_selection = index; }

    // Shows `drawing` in place of the drawing at `index`, or as a new one if `index` is GetCount(). KeepPreview makes
    // the change final, and DropPreview undoes it.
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
