#include "requests/ClanEntryRequests.h"
#include "engine/core/Utf8.h"
#include "engine/ui/Texts.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "gamedata/base/EconomyParams.h"
#include "player/clan/PlayerClanData.h"
#include "report/Analytics.h"

using engine::Value;

ClanSettingsLogic::ClanSettingsLogic(const ClanProfile& profile)
{
    m_data.Serialise("name", engine::Trimmed(engine::Texts::ToUpper(profile.m_name)));
    m_data.Serialise("motto", engine::Trimmed(profile.m_motto));
    m_data.Serialise("join_criteria", profile.m_joinCriteria);
    m_data.Serialise("symbol", profile.m_symbol);
    m_data.Serialise("req_trophies", profile.m_reqTrophies);
    m_data.Serialise("lang_code", profile.m_languageCode);
}

bool ClanSettingsLogic::HandleResponse(const std::string& json)
{
    ZT::DictReader(json).Serialise("status", m_result);
    return true;
}

CreateClanLogic::CreateClanLogic(const ClanProfile& profile, bool rejectBadWords) : Request(profile), m_profile(profile)
{
    m_data.Serialise("reject_bad_words", rejectBadWords);
}

bool CreateClanLogic::HandleResponse(const std::string& json)
{
    ClanSettingsLogic::HandleResponse(json);
    ZT::DictReader(json).Serialise("clan_id", m_clanId);
    if (GetResult() == eResult::SUCCESS)
        Analytics::Log("clan_create", Value::NewObject({{"clan_id", m_clanId},
                                                        {"clan_name", m_profile.m_name},
                                                        {"clan_motto", m_profile.m_motto},
                                                        {"join_criteria", engine::EnumText(m_profile.m_joinCriteria)},
                                                        {"symbol", m_profile.m_symbol},
                                                        {"required_trophies", m_profile.m_reqTrophies},
                                                        {"language_code", m_profile.m_languageCode},
                                                        {"currency_type", "gems"},
                                                        {"currency_amount", EconomyParams::Instance()->m_createClanGemCost}}));
    return true;
}

bool JoinClanLogic::HandleResponse(const std::string& json)
{
    ZT::DictReader(json).Serialise("status", m_result);
    Analytics::Log("clan_join", Value::NewObject({{"clan_id", m_clanId}}));
    if (m_result == eResult::SUCCESS) ZT::PerPlayerPrefs::SetInt("clan_upsell_counter", 0);
    return true;
}

LeaveClanLogic::LeaveClanLogic() : m_clanId(PlayerData::GetClanData()->GetClanId())
{
    m_data.Serialise("clan_id", m_clanId);
    PlayerData::GetClanData()->LeaveClan();
}

bool LeaveClanLogic::HandleResponse(const std::string&)
{
    Analytics::Log("clan_leave", Value::NewObject({{"clan_id", m_clanId}}));
    return true;
}

bool FindClanByNameLogic::HandleResponse(const std::string& json)
{
    if (const Value clans = ZT::DictReader(json).GetValue("clans"); clans.IsList()) m_clanDatas = clans;
    return true;
}

RequestClanInviteLogic::RequestClanInviteLogic(int clanId, const std::string& message)
{
    m_data.Serialise("clan_id", clanId);
    m_data.Serialise("msg", message);
}
