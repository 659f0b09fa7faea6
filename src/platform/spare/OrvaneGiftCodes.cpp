/*
 * Keeps a table of gift codes in memory, filled from the A/B-test attributes at the start and
 * again when new ones arrive. Redeeming looks a code up, marks it used, raises the event with its
 * gift and then writes the mark to the player preferences. Adding a code reads that mark back, so
 * a code stays used after a restart.
 */
#include "platform/spare/OrvaneGiftCodes.h"
#include "engine/core/Describe.h"
#include "foundation/text/StringUtils.h"
#include "platform/analytics/OrvaneAnalytics.h"
#include "platform/core/OrvaneCore.h"
#include "platform/prefs/OrvanePlayerPrefs.h"
#include <fmt/format.h>

static constexpr int m_nMaxGiftCodes = 10;
static constexpr const char* m_sCodeUsedKey = "GiftCodeUsed_";

void OrvaneGiftCodes::Awake()
{
    // Subscribing comes before the first read, so data that arrives later runs the same setup
    // again.
    if (const auto analytics = OrvaneAnalytics::Get()) analytics->ABTestDataReceived.Add(this, &OrvaneGiftCodes::SetupGiftCodes);
    SetupGiftCodes();
}

void OrvaneGiftCodes::OnDestroy()
{
    if (OrvaneAnalytics::Exists()) OrvaneAnalytics::Get()->ABTestDataReceived.Remove(this, &OrvaneGiftCodes::SetupGiftCodes);
}

void OrvaneGiftCodes::SetupGiftCodes()
{
    // Slot 0 reads GiftCode0_Code, GiftCode0_Gift and GiftCode0_Active. If two slots hold the same
    // code, the later one wins.
    for (int i = 0; i < m_nMaxGiftCodes; ++i) {
        const std::string slot = fmt::format("GiftCode{}_", i);
        const auto code = OrvaneAnalytics::GetABTestAttributeString(slot + "Code", {});
        const auto gift = OrvaneAnalytics::GetABTestAttributeString(slot + "Gift", {});
        if (code) AddGiftCode(code, gift, ReadActive(slot + "Active", *code));
    }
}

// One that can't be read leaves the code as it was, and a new one waits.
bool OrvaneGiftCodes::ReadActive(const std::string& attribute, const std::string& code) const
{
    try {
        return OrvaneAnalytics::GetABTestAttributeBool(attribute, true);
    } catch (const engine::ValueError& error) {
        OrvaneCore::LogError(std::string("OrvaneGiftCodes: ") + error.what());
        // The table still holds the state from before this read, as AddGiftCode runs after it.
        const GiftCode* known = GetGiftCode(code);
        return known && known->m_bActive;
    }
}

bool OrvaneGiftCodes::AddGiftCode(const std::optional<std::string>& sCode, const std::optional<std::string>& sGift, bool bActive)
{
    if (!sCode || !sGift) return false;
    GiftCode& code = m_giftCodes[*sCode];
    code.m_sCode = *sCode;
    code.m_sGift = *sGift;
    code.m_bActive = bActive;
    // Or-ing keeps a code used that was redeemed in memory, even if the preference isn't written
    // yet.
    code.m_bUsed |= OrvanePlayerPrefs::GetInt(m_sCodeUsedKey + *sCode) == 1;
    OrvaneCore::DebugLog(fmt::format("OrvaneGiftCodes: gift code added: {} => {} {} {}", *sCode, *sGift,
                                     bActive ? "[active]" : "[inactive]", code.m_bUsed ? "[used]" : "[unused]"));
    return true;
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
    // Marked before the event, so a handler that tries the same code again gets false.
    m_giftCodes[sCode].m_bUsed = true;
    (*GiftCodeRedeemed)(sCode, std::string(m_giftCodes[sCode].m_sGift));
    OrvanePlayerPrefs::SetInt(m_sCodeUsedKey + sCode, 1); // a gift that nobody could hand out may be asked for again
    OrvaneCore::DebugLog("OrvaneGiftCodes: gift code redeemed: " + sCode + " => " + m_giftCodes[sCode].m_sGift);
    return true;
}

std::string OrvaneGiftCodes::CalculateMD5Hash(const std::string& input)
{
    std::string ascii;
    // The two bytes of é, C3 and A9, give one "?": C3 counts as the letter, A9 is a continuation
    // byte and is dropped.
    for (const char letter : input)
        if ((letter & 0xC0) != 0x80) ascii += letter & 0x80 ? '?' : letter; // one for each letter of several bytes
    return ZT::StringUtils::Md5Sum(ascii);
}

const bool OrvaneGiftCodes::g_described = engine::Describe<OrvaneGiftCodes>("OrvaneGiftCodes");
