#pragma once
// Which lessons the player has had.
#include "engine/core/Enum.h"
#include "foundation/serialiser/BitField.h"
#include "player/PlayerModel.h"
#include <array>
#include <string>

class PlayerTutorial : public PlayerModel {
public:
    enum class eLesson {
        FirstMission,
        SecondMission,
        BaseBuilding,
        Summon,
        ThirdMission,
        EpicSummon,
        PlayerName,
        FourthMission,
        UpgradeStronghold,
        TrainHero,
        EquipNewHero,
        LevelUpHero,
        BuildTrainingCamp,
        AimSpecial,
        Epilogue,
        CampaignFour,
        CampaignFive,
        ClansUnlocked,
        RaidsUnlocked,
        ForgeUnlocked,
        EquipBattleItem,
        UseBattleItem,
        WarnNonRainbowTeam,
        ExplainMissingHeroColour,
        ScrapyardUnlocked,
        EquipCar,
        InstallCarBuff
    };
    // What every new player goes through, in this order.
    static constexpr std::array COMPULSORY_LESSONS{
        eLesson::FirstMission,  eLesson::SecondMission, eLesson::PlayerName,        eLesson::BaseBuilding,
        eLesson::Summon,        eLesson::ThirdMission,  eLesson::UpgradeStronghold, eLesson::BuildTrainingCamp,
        eLesson::FourthMission, eLesson::TrainHero,     eLesson::EpicSummon,        eLesson::EquipNewHero,
        eLesson::LevelUpHero,   eLesson::CampaignFour,  eLesson::CampaignFive,      eLesson::Epilogue};

    PlayerTutorial();
    bool IsLessonDone(eLesson lesson) const { return m_tutorial.Get(int(lesson)); }
    void SetTutorialDone(eLesson lesson); // tells the server, once

private:
    void SetPlayerTutorial(ZT::DictReader& reader);
    ZT::BitField m_tutorial;
};
ENUM_NAMES(PlayerTutorial::eLesson, FirstMission, SecondMission, BaseBuilding, Summon, ThirdMission, EpicSummon, PlayerName, FourthMission,
           UpgradeStronghold, TrainHero, EquipNewHero, LevelUpHero, BuildTrainingCamp, AimSpecial, Epilogue, CampaignFour, CampaignFive,
           ClansUnlocked, RaidsUnlocked, ForgeUnlocked, EquipBattleItem, UseBattleItem, WarnNonRainbowTeam, ExplainMissingHeroColour,
           ScrapyardUnlocked, EquipCar, InstallCarBuff)

namespace PlayerData {
PlayerTutorial* GetTutorial();
}
