#pragma once
// A clan: what it calls itself, who is in it, who may join, and its buffs. The server tells; news of it count for some minutes.
#include "player/clan/ClanBuff.h"
#include "player/clan/ClanMember.h"
#include <array>
#include <memory>
#include <vector>

class ClanData {
public:
    enum class eJoinCriteria { INVALID = -1, EVERYONE, INVITE_ONLY, APPLICATION, DISBANDED };
    int m_clanId = -1; // above 0 for a real clan
    int m_ownerId = 0;
    std::string m_name, m_motto;
    std::string m_languageCode;
    int m_symbol = 0;
    int m_score = 0;
    int m_reqTrophies = 0; // to join
    eJoinCriteria m_joinCriteria = eJoinCriteria::EVERYONE;
    float m_titanDifficulty = 0;
    std::vector<std::shared_ptr<ClanMember>> m_members; // the most trophies first

    bool IsValid() const { return m_clanId > 0; }
    bool IsUpToDate() const;
    void SetOutOfDate() { m_expireTime = 0; }
    std::shared_ptr<ClanMember> GetMember(int playerId) const; // none when he isn't in it
    std::string GetMemberName(int playerId) const;
    std::string GetOwnerName() const;

    const ClanBuff* GetBuff(ClanBuff::eCategory category) const; // none for INVALID
    void _DonateToBuff(ClanBuff::eCategory category, bool isSmallToken);

    std::shared_ptr<ClanMember> UpdateMember(int playerId, ZT::DictSerialiser& serialiser); // who joins now is added
    void UpdateBuff(ZT::DictSerialiser& serialiser);
    void SerialiseBuffs(const ZT::DictSerialiser& serialiser);
    void Serialise(ZT::DictSerialiser& serialiser); // it is only read

private:
    using enum ClanBuff::eCategory;
    std::string m_ownerName;
    double m_expireTime = 0; // by the server's clock
    std::array<ClanBuff, 3> m_buffs{ClanBuff(titan), ClanBuff(hq), ClanBuff(war)};
};
ENUM_NAMES(ClanData::eJoinCriteria, INVALID, EVERYONE, INVITE_ONLY, APPLICATION, DISBANDED)
