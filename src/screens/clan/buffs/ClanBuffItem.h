#pragma once
// What the clan's flags give in one field, level by level: against titans, at home or in wars. It follows the clock in each frame, and shows
// who has just given some.
#include "engine/core/Component.h"
#include "engine/ui/canvas/RectTransform.h"
#include "engine/ui/pointer/Handlers.h"
#include "gamedata/clan/ClanBuffParams.h"
#include "requests/chat/ChatRoom.h"
#include <deque>
#include <vector>

class ClanBuff;
namespace ZT {
class Variables;
}

// One level of it.
class ClanBuffBarSection : public engine::Component, public engine::IPointerDownHandler {
public:
    struct State {
        float m_percentage = 0; // from 0 to 1
        int m_tokens = 0, m_targetTokens = 0;
        bool m_isActive = false, m_isCurrent = false;
        bool operator==(const State&) const = default;
    };
    float Percentage() const { return m_state.m_percentage; }
    void Init(int index, const State& state);
    void OnPointerDown(engine::PointerEventData& data) override; // the bar is pressed too

private:
    State m_state{.m_percentage = -1}; // nothing shown yet
    static const bool g_described;
};

// Who gives flags, one after the other, on the displays below it. Each of them switches itself off.
class ClanBuffDonationTicker : public engine::Component {
public:
    using Message = ChatRoom::MessagePtr;
    void SetCategory(eClanBuffCategory category) { m_category = category; }
    void OnNotification(const Message& message, const ChatRoom::Messages& messages);
    void OnEnable() override;
    void OnDisable() override;

private:
    engine::Task ShowDonations();
    eClanBuffCategory m_category = eClanBuffCategory::INVALID;
    float m_showTime = 3;
    std::vector<engine::Ref<ZT::Variables>> m_items;
    std::deque<Message> m_messages;
    engine::TaskHandle m_show;
    static const bool g_described;
};

class ClanBuffItem : public engine::Component, public engine::IPointerDownHandler {
public:
    void Init();
    void Explain(std::string description); // the variable that has it
    void OnDonateSmallClicked() { Donate(true); }
    void OnDonateLargeClicked() { Donate(false); }

    void Awake() override;
    void Update() override;
    void OnPointerDown(engine::PointerEventData&) override { m_scrollUpdateState = eScrollUpdateState::Off; } // the player moves the bar

private:
    enum class eScrollUpdateState { Off, NextFrame, AfterNextRefresh };
    const ClanBuff* FindBuff() const; // none without a clan
    void Refresh();
    void ShowSections(const ClanBuff& buff, int level, size_t current);
    bool CanDonate() const;
    void RefreshScroll(bool snap);
    float GetScrollTarget() const;
    void Donate(bool isSmall);
    static bool HasNoClanTokens(eResourceType kind);
    template <class T> void Show(std::string_view variable, const T& value);

    eClanBuffCategory m_category = eClanBuffCategory::titan;
    engine::Ref<engine::RectTransform> m_bar;
    std::vector<engine::Ref<ClanBuffBarSection>> m_segments;
    ClanBuffParams::Category m_categoryDefinition;
    engine::Ref<ZT::Variables> m_dd;
    eScrollUpdateState m_scrollUpdateState = eScrollUpdateState::Off;
    double m_lastExpireTime = 0;
    int m_lastLockCount = -1; // with it, of the bank when it was last seen
    static const bool g_described;
};
