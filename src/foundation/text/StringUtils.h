#pragma once
// Numbers, times and names as the screens show them, and what may be typed into them.
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace ZT {

class StringUtils {
public:
    static constexpr float SECONDS_IN_MINUTE = 60, SECONDS_IN_HOUR = 3600;

    // "1,234,567". With metric conversion "10K", "2.25M" or "1.23B" where that leaves out little; the forced one always gives a short
    // number, cut to one decimal.
    static std::string GetNiceNumber(int64_t num, bool allowMetricConversion = false, bool forceMetricOneDecimalConversion = false);
    static std::string GetSuffixForNumber(int64_t integer); // "st", "nd", "rd", "th"

    static std::string GetNiceTime(double seconds, std::string_view negativeString);             // "01:02:05"
    static std::string GetNiceTimeHoursMinutes(double seconds, std::string_view negativeString); // "01:02"; for 0 as well
    static std::string GetNiceDateTime(double unixSeconds);
    static void GetNumberSeperatorsForLanguage(std::string& decimalPlace, std::string& sepearator);

    static std::vector<std::string> Split(std::string_view text, char separator); // an empty text is one empty part
    static std::string ToHexString(std::span<const uint8_t> bytes, bool lowercase);
    static std::string Md5Sum(std::string_view input);

    static bool IsValidEmail(std::string_view email);
    static std::string FixBadJsonEncodedName(std::string nameToFix);                  // one that went through JSON more than once
    static bool TryGetCurrencyValue(std::string_view currencyString, double& dValue); // the price in a store's text

    // What an input field asks for each letter typed into it: the letter to insert, or 0 to refuse it.
    static char32_t ValidateTextInput(const std::string& currentText, int charIndex, char32_t addedChar, int maxLength,
                                      bool allowPunctuation, bool allowInvalidChars);
    static char32_t ValidateAccountCreationNameAndPassword(const std::string& currentText, int charIndex, char32_t addedChar);
    static char32_t ValidateChatMessage(const std::string& currentText, int charIndex, char32_t addedChar);
};

}
