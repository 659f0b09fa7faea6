#pragma once
// The table of switches and figures that can change without a new version of the game.
#include "gamedata/GameTable.h"
#include <vector>

class ClientTweakParams : public GameTable<ClientTweakParams> {
public:
    // From which player level on something is there. Members of a clan have clans and the global chat at any level.
    int m_raidUnlockPlayerLevel = 2;
    int m_clanUnlockPlayerLevel = 4;
    int m_globalChatUnlockPlayerLevel = 4;
    int m_questUnlockPlayerLevel = 6;
    int m_blackMarketUnlockPlayerLevel = 8;
    int m_warUnlockPlayerLevel = 10;
    int m_xpWheelUnlockPlayerLevel = 1;
    int m_autoplayUnlockCampaignLevel = 5; // the next mission of the campaign

    // Battles
    float m_raidAttackTime = 300; // seconds
    float m_raidDefenceTeamAttackMultiplier = 1.2f, m_raidDefenceTeamDefenceMultiplier = 1.2f;
    float m_warDefenceTeamAttackMultiplier = 1.2f, m_warDefenceTeamDefenceMultiplier = 1.2f;
    float m_defenderTileManaForHit = 0.5f; // in tiles, for an enemy with a special that is hit
    bool m_blockManaGainOnWeakpointDie = true;
    float m_autoplayUpdateInterval = 0.5f; // seconds between moves
    float m_autoplaySpecialInterval = 0.1f;

    // Help
    int m_numMissionHints = 10;
    bool m_showFirstCutscene = true;
    int m_showCampaignHintArrow = 30;         // up to this mission of the campaign
    int m_showTrainHintArrowLevel = 100000;   // up to this player level
    int m_showLevelUpHintArrowLevel = 100000; // likewise
    int m_showLevelUpHintArrowPromotions = 2; // while no more heroes than these have ascended
    std::string m_supportEmail, m_forumUrl, m_creditsUrl;

    // The base
    float m_maxBaseZoom = 2;
    int m_resourceFullActionCooldown = 60; // seconds in which a full store is told in short

    // Chat and clans
    std::vector<std::string> m_clanLanguages{"en", "fr", "it", "de", "es"};
    std::string m_globalChatId = "global_test";
    int m_chatCharacterLimit = 1024;
    bool m_enableChatPolling = true;           // while the socket is down
    bool m_enableChatEmitPoll = true;          // before a message is sent
    float m_clanUpsellCooldown = 4;            // hours
    float m_showClanSeasonEndUpsellHours = 12; // before its end
    float m_showClanSeasonEndDebounceHours = 1;

    // Offers and reminders
    bool m_persistOfferSeenTimers = false;
    float m_hoursToReshowOffer = 0.5f;
    std::string m_mostPopularGemsIap = "kib_gems_pack_4";
    float m_heroOfTheMonthPopupHours = 4, m_contextualEventPopupHours = 8, m_summonEventPopupHours = 8; // between two of them
    float m_notificationNagCooldownHours = 24;
    int m_vipSuggestExtendTimeFar = 72, m_vipSuggestExtendTimeSoon = 24; // hours left
    bool m_enableAdUnavailableDebug = true;                              // without an advert the wheel turns again all the same

    // Rating the game
    bool m_enableRateGameAndroid = false;
    int m_rateGameMaxSkips = 3;
    int m_rateGameTimeBetweenSkips = 86400; // seconds
    int m_rateGamePlayerLevelBeforeDialog = 2;

    // The player's account
    int m_termsOfServiceVersion = 1; // the player is asked again when it changes
    std::string m_defaultName;       // when the social service gives none
    bool m_enableSocialButton = true;

    // Records
    bool m_logLoadTimes = true;
    bool m_uploadScreenshotOnTransactionError = false;
    std::string m_biServerUrl;
    std::string m_biLogExcludeFilter; // events, with commas between them
    bool m_sendDebugCurrencyGainedLogs = false;
    int m_currencyGainedLogBatchDelay = 5;                          // seconds
    std::string m_currencyGainedLogSourceFilter;                    // the sources that are put together; empty for all
    std::vector<float> m_aeoEventExpiry{2, 2, 2, 0.25f, 72, 2, 24}; // hours, by kind of event

    // The device
    int m_lowMemoryWatermark = 1024, m_highMemoryWatermark = 2048; // megabytes
    bool m_clearAddressableCache = false;
    bool m_precacheAddressables = true;
    int m_verboseAddressableLogs = 3; // bit 0: as events, bit 1: in the log
    std::string m_catalogUrlAndroid;

    // For other platforms and for development
    std::string m_catalogUrlIOS;
    bool m_enableNotificationAskIOS = false, m_enableRateGameIOS = false;
    bool m_enableServerSwitching = true;

    std::string_view GetGameDataId() const override { return "tweaks"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};
