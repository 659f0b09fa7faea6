#pragma once
// Codes that players type in for a gift. The cloud suite tells which there are; each can be redeemed once on a device. What a gift holds is
// up to the game, which hears of it.
#include "engine/core/Event.h"
#include "platform/core/OrvaneSingleton.h"
#include <map>
#include <optional>

class OrvaneGiftCodes : public OrvaneSingleton<OrvaneGiftCodes> {
public:
    struct GiftCode {
        std::string m_sCode = "ABCD", m_sGift = "none";
        bool m_bActive = false;
        bool m_bUsed = false; // on this device
    };
    static inline const engine::WorldLocal<engine::Event<const std::string&, const std::string&>> GiftCodeRedeemed; // the code, its gift

    void SetupGiftCodes(); // those of the cloud suite; done by itself whenever it has new ones
    bool AddGiftCode(const std::optional<std::string>& sCode, const std::optional<std::string>& sGift, bool bActive); // false without both
    const GiftCode* GetGiftCode(const std::string& sCode) const;
    bool IsGiftCodeRedeemable(const std::string& sCode) const;
    bool RedeemGiftCode(const std::string& sCode);                 // false when it isn't redeemable
    static std::string CalculateMD5Hash(const std::string& input); // hexadecimal; letters outside ASCII count as "?"

    void Awake() override;
    void OnDestroy() override;

private:
    bool ReadActive(const std::string& attribute, const std::string& code) const;
    std::map<std::string, GiftCode> m_giftCodes;
    static const bool g_described;
};
