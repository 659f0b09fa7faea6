#pragma once
// The table of languages, and of texts that take the place of the built-in ones.
#include "foundation/text/Localization.h"
#include "gamedata/GameTable.h"
#include <vector>

class LocalisationParams : public GameTable<LocalisationParams> {
public:
    // A table that checks, when texts are written, whether a language has those that its rows name.
    class ICheckLocalisation {
    public:
        virtual ~ICheckLocalisation() = default;
        virtual void CheckLocalisation(const std::string& language, const ZT::Localization::Texts& strings) = 0;
    };
    std::vector<std::string> m_supportedLanguages, m_languageNames; // codes, and what players call them

    LocalisationParams() { ClearEmptyIds(); }
    void ClearEmptyIds(); // back to the usual languages

    std::string_view GetGameDataId() const override { return "localisation"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    void ReadTexts(ZT::DictSerialiser& serialiser) const;  // those of the player's language
    void WriteTexts(ZT::DictSerialiser& serialiser) const; // all that are built in
    static const bool g_described;
};
