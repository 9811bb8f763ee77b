#pragma once

#include "platform/controls/RowView.h"
#include "trade/messages/ReportTexts.h"

#include <deque>
#include <functional>

// A message in the message centre.
struct ActReportData {
    enum Type { Other, Order, Fill };

    COrder report;
    ActReportContent texts;
    Type type = Other;
};

// Shows messages as cards, the newest on top. The cross on a card deletes it.
class ActReportControl : public CRowView {
public:
    void AddMessage(const COrder& report);
    void ClearAll();
    void ClearFrom(const std::shared_ptr<const ActReportData>& newest);  // deletes `newest` and all older messages
    // shows only messages of this type; nullopt: all messages
    void SetFilter(std::optional<ActReportData::Type> type);

    int GetCount(std::optional<ActReportData::Type> type = {}) const;
    const ActReportData* GetShown(int row) const;  // returns the message in a row; null: there is no such row
    std::shared_ptr<const ActReportData> GetNewest() const { return m_all.empty() ? nullptr : m_all.front(); }
    CRect GetDeleteRect(int row) const;

    std::function<void(const COrder&)> m_onChosen;
    std::function<void()> m_onCountsChanged;

protected:
    int CountRows() const override { return static_cast<int>(m_shown.size()); }
    int MeasureRow(int row) const override;
    void DrawRow(CDC& dc, int row, const CRect& rect) override;
    CString GetEmptyText() const override;
    void Paint(CDC& dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnLButtonDown(UINT flags, CPoint point);
    CString GetRowKey(int row) const override;
    void Refresh();

    // All messages, and those that pass the filter; newest first.
    std::deque<std::shared_ptr<const ActReportData>> m_all, m_shown;
    std::array<int, 3> m_counts{};  // number of messages, indexed by type
    std::optional<ActReportData::Type> m_filter;
};
