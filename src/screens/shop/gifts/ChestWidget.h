#pragma once
// A mission chest on the home screen: it fills while one plays, is opened with a tap, and rests for a while, which gems can cut short. What was
// in it comes as mail.
#include "engine/core/Component.h"
#include "player/goals/PlayerStats.h"

class PopupDescriptionWidget;
class SkipChestColldownWidget;
class GenericServerTransactionLogic;
namespace ZT {
class Variables;
}

class ChestWidget : public engine::Component {
public:
    using Chest = PlayerStats::MissionChest;
    static const Chest& FindChest(Chest::eType type);

    void Refresh();
    void OnClick();

    void Awake() override;
    void OnEnable() override;

private:
    static constexpr double UPDATE_PAUSE = 10; // seconds before a server that leaves the chest asleep is asked again
    const Chest& GetChest() const { return FindChest(m_type); }
    void OnSkipCooldownClicked(int gems);
    void OnCanAffordSkip(bool canAfford);
    void Collect();
    void ShowTexts();
    void SetBusy();
    std::shared_ptr<GenericServerTransactionLogic> Request(const char* handler) const;
    void WaitFor(const std::shared_ptr<GenericServerTransactionLogic>& request);
    engine::Task WaitForCooldown();
    void ChestUpdated();

    Chest::eType m_type = Chest::eType::hero_chest;
    engine::Ref<ZT::Variables> m_dd;
    engine::Ref<SkipChestColldownWidget> m_skipWidget;
    engine::Ref<PopupDescriptionWidget> m_descriptionWidget;
    bool m_isBusy = false; // a request is under way
    int m_skipGems = 0;
    double m_nextUpdateTS = 0;
    static const bool g_described;
};
