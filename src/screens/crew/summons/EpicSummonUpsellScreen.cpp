// Asks before gems are spent on the call of the day: the golden one reaches better people. Both answers are as good.
#include "engine/core/Describe.h"
#include "engine/core/WorldLocal.h"
#include "engine/graph/GraphAction.h"
#include "gamedata/heroes/SummonParams.h"
#include "player/PlayerResources.h"
#include "report/Analytics.h"
#include "screens/crew/summons/SummonScreen.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/shared/ConfirmationDialog.h"

class EpicSummonUpsellScreen : public engine::Component {
    void OnTransitionInStarted()
    {
        Get<ZT::Variables>()->SetVariable("gem_cost", SummonParams::Instance()->GetSummonDef("summon_daily")->m_costOne);
    }
    void OnBuy()
    {
        Leave();
        SummonScreen::Instance()->OnBuy(1, SummonScreen::eCostType::PAID);
        LogAnswer(false);
    }
    void OnEpicUpsell()
    {
        SummonScreen::Instance()->InitEpicHero();
        Leave();
        LogAnswer(true);
    }
    void Leave() { ZT::SendFlowEvent("ON_BACK"); }
    static void LogAnswer(bool isEpic) { Analytics::Log("summon_upsell_response", engine::Value::NewObject({{"answer", isEpic}})); }
    static const bool g_described;
};
const bool EpicSummonUpsellScreen::g_described = engine::Describe<EpicSummonUpsellScreen>("EpicSummonUpsellScreen")
                                                     .On<&EpicSummonUpsellScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                     .On<&EpicSummonUpsellScreen::OnBuy>("OnBuy")
                                                     .On<&EpicSummonUpsellScreen::OnEpicUpsell>("OnEpicUpsell")
                                                     .On<&EpicSummonUpsellScreen::Leave>("OnBackButton")
                                                     .Requires<ZT::Variables>();

// Whoever can't pay the golden call, or has been asked since the game began, calls for gems without a question.
class OfferGoldenCall : public engine::GraphAction {
    void OnEnter() override
    {
        if (CanPayGold() && !std::exchange(*g_hasAsked, true)) return Finish();
        SendEvent("ON_BACK");
        const int gems = SummonParams::Instance()->GetSummonDef("summon_daily")->m_costOne;
        ConfirmationDialog::Instance()->InitGems("TEXT_CallConfirmTitle", "TEXT_CallConfirmMessage", gems, "overlay", [](bool yes) {
            if (yes) SummonScreen::Instance()->OnBuy(1, SummonScreen::eCostType::PAID);
        });
    }
    static bool CanPayGold()
    {
        const auto summon = SummonParams::Instance()->GetSummonDef("summon_epic_hero");
        if (!summon) return false;
        const PlayerResources& resources = *PlayerData::GetResources();
        return resources.GetResource(eResourceType::gems) >= summon->m_costOne ||
               resources.GetResource(eResourceType::epic_hero_tokens) > 0;
    }
    static const engine::WorldLocal<bool> g_hasAsked;
    static const bool g_described;
};
const engine::WorldLocal<bool> OfferGoldenCall::g_hasAsked;
const bool OfferGoldenCall::g_described = engine::Describe<OfferGoldenCall>("OfferGoldenCall");
