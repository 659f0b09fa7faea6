#pragma once
// What stands in the lists of the clans' screens: a member, a clan, and a goal that a clan's members reach.
#include "engine/core/Component.h"
#include "ui/lists/IGridPopulatorItem.h"
#include <memory>

class Achievement;

inline const char* ClanJoinText(bool isOpen) { return isOpen ? "TEXT_ClanJoin_Open" : "TEXT_ClanJoin_InviteOnly"; }

namespace ZT {

class ClanMemberPopulatorItem : public engine::Component, public IGridPopulatorItem { // of a ClanMember
public:
    void OnInitItem(const engine::Value& data) override;

private:
    static const bool g_described;
};

class ClanPopulatorItem : public engine::Component, public IGridPopulatorItem { // of what the server tells of a clan in short
public:
    void OnInitItem(const engine::Value& data) override;

private:
    static const bool g_described;
};

}

class ClanCard : public engine::Component, public ZT::IGridPopulatorItem { // of an Achievement
public:
    void OnInitItem(const engine::Value& data) override;
    void Collect();

private:
    void Refresh();
    std::shared_ptr<Achievement> m_achievement;
    static const bool g_described;
};
