/*
 * Keeps one symbol's drawings in step with the stored text, and holds a change in a preview beside
 * the list until KeepPreview puts it in. Follow parses the text again when symbol or text differ
 * from those it remembers. WriteStore remembers the text that it returns, so a Follow with that
 * same text keeps list and selection.
 */
#include "panekit/tools/drawings/DrawingList.h"

#include "panekit/tools/drawings/DrawingStore.h"

void CDrawingList::Follow(cstr symbol, cstr store)
{
    if (symbol == m_symbol && store == m_store)
        return;
    const auto textOf = [](const ToolData& drawing) { return CDrawingStore::JoinDrawings({drawing}); };
    std::optional<Preview> edited = symbol == m_symbol ? m_preview : std::nullopt;
    // Must be taken before the list is replaced, since the index only fits the old one. A preview
    // of a new drawing finds no match below and so moves to the new end.
    const CString before = edited && edited->index < GetCount() ? textOf(m_drawings[edited->index]) : CString();
    m_symbol = symbol;
    m_store = store;
    m_drawings = CDrawingStore::ParseDrawingSection(symbol, store);
    EndEditing();
    // finds the drawing that the user is changing in the new list; if another window has deleted it, it is added again
    if (edited)
        edited->index = static_cast<int>(std::ranges::find(m_drawings, before, textOf) - m_drawings.begin());
    m_preview = std::move(edited);
}

cstr CDrawingList::WriteStore()
{
    m_store = CDrawingStore::ReplaceDrawingSection(m_symbol, m_store, CDrawingStore::JoinDrawings(m_drawings));
    return m_store;
}

void CDrawingList::Add(const ToolData& drawing)
{
    if (m_drawings.size() < CDrawingStore::MAX_DRAWINGS && std::ranges::count(m_drawings, drawing) == 0)
        m_drawings.push_back(drawing);
}

void CDrawingList::Remove(int index)
{
    // The index must be valid. Later drawings move down by one, so a selection or preview could
    // then mean another drawing.
    m_drawings.erase(m_drawings.begin() + index);
    EndEditing();
}

void CDrawingList::RemoveAll()
{
    m_drawings.clear();
    EndEditing();
}

void CDrawingList::KeepPreview()
{
    if (m_preview && m_preview->index < GetCount())
        m_drawings[m_preview->index] = m_preview->drawing;
    else if (m_preview)
        Add(m_preview->drawing);
    DropPreview();
}

const ToolData& CDrawingList::GetShown(int index) const
{
    return m_preview && m_preview->index == index ? m_preview->drawing : m_drawings[index];
}

void CDrawingList::EndEditing()
{
    m_selection.reset();
    m_preview.reset();
}
