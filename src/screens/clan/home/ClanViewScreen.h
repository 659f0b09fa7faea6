#pragma once
// One clan, with those who are in it, and the way in:
//
//     ClanViewScreen::OpenOn("overlay", clanId, name, symbol);
#include "ui/screens/SingletonFEScreen.h"
#include <string>

class ClanData;
namespace engine {
class InputField;
}
namespace ZT {
class UIGridPopulator;
}

class ClanViewScreen : public ZT::SingletonFEScreen<ClanViewScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_VIEW_CLAN";
    void Init(int clanId, const std::string& name, const std::string& ownerName, int numMembers, int symbol, int score, int titan,
              const std::string& joinCriteria); // a letter: "E" is open to everyone
    void Init(int clanId, const std::string& name, int symbol) { Init(clanId, name, "", 0, symbol, 0, 0, "E"); }

    void OnJoinClan();
    void OnShowRequestDialog();
    void OnHideRequestDialog();
    void OnSendJoinRequest();
    void OnBackButton(); // closes the request first

    void Start() override;

private:
    void SetJoinState(bool isOpen);
    void ShowData();
    bool IsGoodEnough() const;
    void ShowClan(const ClanData& clan);
    engine::Ref<ZT::UIGridPopulator> m_memberList;
    engine::Ref<engine::InputField> m_requestJoinMsgEntry;
    int m_clanId = -1;
    int m_requiredTrophies = 0; // as far as the clan's data has come
    static const bool g_described;
};

// On anything whose dictionary tells of a clan: opens it.
class ViewClan : public engine::Component {
public:
    void OnViewClan();
    void OnViewClanBasic(); // only its id, name and sign are known

private:
    std::string m_clanIdVariable = "clan_id", m_clanNameVariable = "name", m_ownerNameVariable = "owner_name",
                m_numMembersVariable = "num_members", m_symbolVariable = "symbol", m_scoreVariable = "score", m_titanVariable = "titan",
                m_joinCriteriaVariable = "join_criteria";
    static const bool g_described;
};
