#include "foundation/text/CultureInfo.h"
#include "engine/core/TextNumbers.h"
#include "engine/device/Machine.h"
#include <unicode/datefmt.h>
#include <unicode/dcfmtsym.h>
#include <unicode/locid.h>
#include <unicode/unistr.h>

namespace ZT {

CultureInfo CultureInfo::Current()
{
    const engine::Machine& machine = engine::Machine::Current();
    const std::string country = machine.Country();
    return CultureInfo(country.empty() ? machine.Language() : machine.Language() + "-" + country);
}

bool CultureInfo::Exists(const std::string& name)
{
    const icu::Locale locale(name.c_str());
    return *locale.getISO3Language() && *locale.getISO3Country();
}

static std::string Written(icu::DateFormat* format, double unixSeconds)
{
    const std::unique_ptr<icu::DateFormat> owned(format);
    if (!format) return {};
    icu::UnicodeString text;
    format->format(unixSeconds * 1000, text);
    text.findAndReplace(u"\u202F", u" "); // a narrow blank, which few fonts have
    std::string written;
    return text.toUTF8String(written);
}

std::string CultureInfo::ShortDateAndTime(double unixSeconds) const
{
    const icu::Locale locale(m_name.c_str());
    return Written(icu::DateFormat::createDateInstance(icu::DateFormat::kShort, locale), unixSeconds) + " " +
           Written(icu::DateFormat::createTimeInstance(icu::DateFormat::kShort, locale), unixSeconds);
}

std::optional<double> CultureInfo::ParseAmount(std::string_view text) const
{
    UErrorCode error = U_ZERO_ERROR;
    const icu::DecimalFormatSymbols symbols(icu::Locale(m_name.c_str()), error);
    const char16_t decimal = symbols.getConstSymbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol)[0];
    const char16_t group = symbols.getConstSymbol(icu::DecimalFormatSymbols::kGroupingSeparatorSymbol)[0];
    std::string number;
    if (text.ends_with('-') || text.ends_with('+')) {
        number = text.back();
        text.remove_suffix(1);
    }
    for (const char letter : text) {
        const bool isWhole = number.find('.') == number.npos;
        if (letter != '.' && letter != ',')
            number += letter; // anything that isn't part of a number makes it none
        else if (letter == decimal && isWhole)
            number += '.';
        else if (letter != group || !isWhole)
            return {};
    }
    return engine::ParseDouble(number);
}

}
