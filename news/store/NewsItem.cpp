/*
 * Turns raw headlines into constant items that the store and the lists can share, with title, time
 * and codes tidied once in Make so that later code can compare them directly, and formats their
 * date and time for display.
 */
#include "news/store/NewsItem.h"

#include "modules/utility/TextUtil.h"
#include "platform/core/Calendar.h"

NewsItemPtr CNewsItem::Make(NewsHeadline headline)
{
    headline.title = MakeOneLine(headline.title);
    if (!IsValidDate(headline.date) || headline.title.Trim().empty())
        return nullptr;
    // A headline with an impossible time is kept and counts as one from midnight.
    if (headline.time < 0 || Hms(headline.time) >= SECONDS_PER_DAY)
        headline.time = 0;
    std::ranges::for_each(headline.codes, [](CString& code) { code.Trim(); });
    return std::make_shared<const CNewsItem>(CNewsItem{std::move(headline)});
}

bool CNewsItem::IsNamedBy(const NewsDetail& notice) const
{
    return provider == notice.provider && date == notice.date && sequence == notice.firstSequence;
}

std::vector<CString> CNewsItem::GetSymbolIDs() const
{
    std::vector<CString> symbols;
    for (cstr code : codes) {
        // A code with a dot is taken for a symbol; repeated ones are listed once.
        if (code.Contains(".") && std::ranges::count(symbols, code) == 0)
            symbols.push_back(code);
    }
    return symbols;
}

CString CNewsItem::GetDateText() const
{
    return fmt::format("{:02}/{:02}", MonthOf(date), DayOf(date));
}

CString CNewsItem::GetTimeText() const
{
    // The time is a number made of hours, minutes and seconds: 90507 gives 9 and 905 % 100 = 5,
    // thus 09:05.
    return fmt::format("{:02}:{:02}", time / 10000, time / 100 % 100);
}
