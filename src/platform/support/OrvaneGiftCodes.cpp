/*
 * Holds the gift codes that the A/B-test attributes define and decides whether one can still be
 * redeemed. Setup runs at awake and on each data event, overwriting gift and active flag but not
 * clearing a used mark. Redemption goes from the check through the mark in memory and the event to
 * the mark in the preferences.
 */
#include "platform/support/OrvaneGiftCodes.h"
#include "engine/core/Describe.h"
#include "platform/analytics/OrvaneAnalytics.h"
#include "platform/prefs/OrvanePlayerPrefs.h"
#include <fmt/format.h>

static constexpr int m_nMaxGiftCodes = 10;
static constexpr const char* m_sCodeUsedKey = "GiftCodeUsed_";

void OrvaneGiftCodes::Awake()
{
    if (const auto analytics = OrvaneAnalytics::Get()) analytics->ABTestDataReceived.Add(this, &OrvaneGiftCodes::SetupGiftCodes);
    SetupGiftCodes();
}

void OrvaneGiftCodes::OnDestroy()
{
    // Exists is asked first, so that tearing down doesn't rely on analytics still being there.
    if (OrvaneAnalytics::Exists()) OrvaneAnalytics::Get()->ABTestDataReceived.Remove(this, &OrvaneGiftCodes::SetupGiftCodes);
}

void OrvaneGiftCodes::SetupGiftCodes()
{
    for (int i = 0; i < m_nMaxGiftCodes; ++i) {
        const std::string slot = fmt::format("GiftCode{}_", i);
        const auto code = OrvaneAnalytics::GetABTestAttributeString(slot + "Code", {});
        const auto gift = OrvaneAnalytics::GetABTestAttributeString(slot + "Gift", {});
        // A slot lacking its code or gift is skipped; true is the fallback for the active flag.
        if (code && gift) AddGiftCode(*code, *gift, OrvaneAnalytics::GetABTestAttributeBool(slot + "Active", true));
    }
}

void OrvaneGiftCodes::AddGiftCode(const std::string& sCode, const std::string& sGift, bool bActive)
{
    GiftCode& code = m_giftCodes[sCode];
    code.m_sCode = sCode;
    code.m_sGift = sGift;
    code.m_bActive = bActive;
    code.m_bUsed |= OrvanePlayerPrefs::GetInt(m_sCodeUsedKey + sCode) == 1;
}

const OrvaneGiftCodes::GiftCode* OrvaneGiftCodes::GetGiftCode(const std::string& sCode) const
{
    const auto found = m_giftCodes.find(sCode);
    return found == m_giftCodes.end() ? nullptr : &found->second;
}

bool OrvaneGiftCodes::IsGiftCodeRedeemable(const std::string& sCode) const
{
    const GiftCode* code = GetGiftCode(sCode);
    return code && code->m_bActive && !code->m_bUsed;
}

bool OrvaneGiftCodes::RedeemGiftCode(const std::string& sCode)
{
    if (!IsGiftCodeRedeemable(sCode)) return false;
    // Set ahead of the event: a second call for this code from a handler fails the check above.
    m_giftCodes[sCode].m_bUsed = true;
    (*GiftCodeRedeemed)(sCode, std::string(m_giftCodes[sCode].m_sGift));
    OrvanePlayerPrefs::SetInt(m_sCodeUsedKey + sCode, 1); // a gift that nobody could hand out may be asked for again
    return true;
}

const bool OrvaneGiftCodes::g_described = engine::Describe<OrvaneGiftCodes>("OrvaneGiftCodes");
