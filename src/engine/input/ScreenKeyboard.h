#pragma once
// The keyboard that a device without keys shows on its screen. Where there are keys nothing shows, and typing works all the same.
#include <memory>
#include <string>

namespace engine {

enum class eKeyboard : uint8_t { Default, Ascii, NumbersAndPunctuation, Url, NumberPad, PhonePad, NamePhonePad, EmailAddress };

class ScreenKeyboard {
public:
    struct Settings {
        std::string m_text; // to begin with
        eKeyboard m_kind = eKeyboard::Default;
        bool m_corrects = true, m_hasLines = false, m_isSecret = false, m_isAlert = false;
        std::string m_hint; // shown while there is no text
    };
    static std::shared_ptr<ScreenKeyboard> Open(Settings settings);
    ~ScreenKeyboard() { Close(); }
    const Settings& GetSettings() const { return m_settings; }
    bool IsShowing() const { return m_isShowing; } // from opening to closing, wherever its letters come from
    void Close();

private:
    explicit ScreenKeyboard(Settings settings) : m_settings(std::move(settings)) {}
    Settings m_settings;
    bool m_isShowing = true;
};

}
