#include "foundation/text/TextOrder.h"
#include <memory>
#include <unicode/coll.h>

namespace ZT {

int CompareText(std::string_view a, std::string_view b)
{
    thread_local const std::unique_ptr<icu::Collator> g_collator = [] {
        UErrorCode error = U_ZERO_ERROR;
        const icu::Locale language(icu::Locale::getDefault().getLanguage()); // without a region or variant that sorts by bytes
        return std::unique_ptr<icu::Collator>(icu::Collator::createInstance(language, error));
    }();
    if (!g_collator) return a.compare(b); // no language data on this machine
    UErrorCode error = U_ZERO_ERROR;
    return g_collator->compareUTF8({a.data(), int32_t(a.size())}, {b.data(), int32_t(b.size())}, error);
}

}
