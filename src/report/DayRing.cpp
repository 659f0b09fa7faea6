/*
 * Keeps its counts as one comma-separated text in the prefs, with each day placed by its number
 * modulo 31.
 */
#include "report/DayRing.h"
#include "foundation/maths/MathUtils.h"
#include "foundation/text/StringUtils.h"
#include "platform/prefs/OrvanePlayerPrefs.h"
#include <fmt/ranges.h>

void DayRing::Load(const char* key)
{
    m_counts = {};
    const std::string text = OrvanePlayerPrefs::GetString(key);
    if (text.empty()) return;
    const std::vector<std::string> kept = ZT::StringUtils::Split(text, ',');
    for (size_t i = 0; i < std::min(kept.size(), m_counts.size()); ++i) m_counts[i] = engine::Value(kept[i]).ToInt32();
}

void DayRing::Count(const char* key, int day)
{
    ++m_counts[size_t(day % DAYS)];
    OrvanePlayerPrefs::SetString(key, fmt::format("{}", fmt::join(m_counts, ",")));
}

int DayRing::Sum(int today, int days) const
{
    int sum = 0;
    // Adding DAYS keeps the index from going negative: on day 2, three days back gives 2 - 3 + 31
    // = 30.
    for (int back = 1; back <= days; ++back) sum += m_counts[size_t((today - back % DAYS + DAYS) % DAYS)];
    return sum;
}
