#include "gamedata/settings/ClientTweakParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "gamedata/TableHooks.h"

void ClientTweakParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("support_email", m_supportEmail);
    serialiser.Serialise("termsOfServiceVersion", m_termsOfServiceVersion);
    serialiser.Serialise("enable_notification_ask_ios", m_enableNotificationAskIOS);
    serialiser.Serialise("clan_languages", m_clanLanguages);
    serialiser.Serialise("forum_url", m_forumUrl);
    serialiser.Serialise("credits_url", m_creditsUrl);
    serialiser.Serialise("war_unlock_level", m_warUnlockPlayerLevel);
    serialiser.Serialise("quest_unlock_level", m_questUnlockPlayerLevel);
    serialiser.Serialise("clan_unlock_level", m_clanUnlockPlayerLevel);
    serialiser.Serialise("raid_unlock_level", m_raidUnlockPlayerLevel);
    serialiser.Serialise("blackmarket_unlock_level", m_blackMarketUnlockPlayerLevel);
    serialiser.Serialise("xp_wheel__unlock_level", m_xpWheelUnlockPlayerLevel);
    serialiser.Serialise("autoplay_unlock_campaign_level", m_autoplayUnlockCampaignLevel);
    serialiser.Serialise("global_chat_unlock_level", m_globalChatUnlockPlayerLevel);
    serialiser.Serialise("max_base_zoom", m_maxBaseZoom);
    serialiser.Serialise("persist_offer_seen_timers", m_persistOfferSeenTimers);
    serialiser.Serialise("hours_to_reshow_offer", m_hoursToReshowOffer);
    serialiser.Serialise("most_popular_gems_iap", m_mostPopularGemsIap);
    serialiser.Serialise("hero_of_the_month_popup_hours", m_heroOfTheMonthPopupHours);
    serialiser.Serialise("contextual_event_popup_hours", m_contextualEventPopupHours);
    serialiser.Serialise("summon_event_popup_hours", m_summonEventPopupHours);
    serialiser.Serialise("enable_rate_game_ios", m_enableRateGameIOS);
    serialiser.Serialise("enable_rate_game_android", m_enableRateGameAndroid);
    serialiser.Serialise("rate_game_max_skips", m_rateGameMaxSkips);
    serialiser.Serialise("rate_game_time_between_skips", m_rateGameTimeBetweenSkips);
    serialiser.Serialise("rate_game_player_level_before_dialog", m_rateGamePlayerLevelBeforeDialog);
    serialiser.Serialise("notification_nag_cooldown_hours", m_notificationNagCooldownHours);
    serialiser.Serialise("upload_ss_on_trans_err", m_uploadScreenshotOnTransactionError);
    serialiser.Serialise("vip_suggest_extend_time_far", m_vipSuggestExtendTimeFar);
    serialiser.Serialise("vip_suggest_extend_time_soon", m_vipSuggestExtendTimeSoon);
    serialiser.Serialise("global_chat_id", m_globalChatId);
    serialiser.Serialise("chat_character_limit", m_chatCharacterLimit);
    serialiser.Serialise("enable_chat_polling", m_enableChatPolling);
    serialiser.Serialise("enable_chat_emit_poll", m_enableChatEmitPoll);
    serialiser.Serialise("enable_social_button", m_enableSocialButton);
    serialiser.Serialise("block_mana_gain_on_weakpoint_die", m_blockManaGainOnWeakpointDie);
    serialiser.Serialise("raid_attack_time", m_raidAttackTime);
    serialiser.Serialise("raid_defence_team_attack_multiplier", m_raidDefenceTeamAttackMultiplier);
    serialiser.Serialise("raid_defence_team_defence_multiplier", m_raidDefenceTeamDefenceMultiplier);
    serialiser.Serialise("war_defence_team_attack_multiplier", m_warDefenceTeamAttackMultiplier);
    serialiser.Serialise("war_defence_team_defence_multiplier", m_warDefenceTeamDefenceMultiplier);
    serialiser.Serialise("defender_tile_mana_for_hit", m_defenderTileManaForHit);
    serialiser.Serialise("send_debug_currency_gained_logs", m_sendDebugCurrencyGainedLogs);
    serialiser.Serialise("currency_gained_log_batch_delay", m_currencyGainedLogBatchDelay);
    serialiser.Serialise("currency_gained_log_source_filter", m_currencyGainedLogSourceFilter);
    serialiser.Serialise("bi_log_exclude_filter", m_biLogExcludeFilter);
    serialiser.Serialise("enable_ad_unavailable_debug", m_enableAdUnavailableDebug);
    serialiser.Serialise("resource_full_action_cooldown", m_resourceFullActionCooldown);
    serialiser.Serialise("clan_upsell_cooldown", m_clanUpsellCooldown);
    serialiser.Serialise("num_mission_hints", m_numMissionHints);
    serialiser.Serialise("hint_arrow", [this](ZT::DictSerialiser& hints) {
        hints.Serialise("campaign", m_showCampaignHintArrow);
        hints.Serialise("training_camp", m_showTrainHintArrowLevel);
        hints.Serialise("levelup_promitions", m_showLevelUpHintArrowPromotions);
        hints.Serialise("levelup_level", m_showLevelUpHintArrowLevel);
    });
    serialiser.Serialise("show_first_cutscene", m_showFirstCutscene);
    serialiser.Serialise("clear_addressable_cache", m_clearAddressableCache);
    serialiser.Serialise("precache_addressables", m_precacheAddressables);
    serialiser.Serialise("verbose_addressable_logs", m_verboseAddressableLogs);
    serialiser.Serialise("catalog_url_android", m_catalogUrlAndroid);
    serialiser.Serialise("catalog_url_ios", m_catalogUrlIOS);
    serialiser.Serialise("log_load_times", m_logLoadTimes);
    serialiser.Serialise("bi_server_url", m_biServerUrl);
    serialiser.Serialise("ap_update_interval", m_autoplayUpdateInterval);
    serialiser.Serialise("ap_special_interval", m_autoplaySpecialInterval);
    serialiser.Serialise("low_mem_watermark", m_lowMemoryWatermark);
    serialiser.Serialise("high_mem_watermark", m_highMemoryWatermark);
    if (serialiser.IsReading()) TableHooks::Current().m_setMemoryWatermarks(m_lowMemoryWatermark, m_highMemoryWatermark);
    serialiser.Serialise("default_name", m_defaultName);
    serialiser.Serialise("enable_server_switching", m_enableServerSwitching);
    serialiser.Serialise("aeo_event_exp", m_aeoEventExpiry);
    serialiser.Serialise("show_clan_season_upsell_hours", m_showClanSeasonEndUpsellHours);
    serialiser.Serialise("show_clan_season_debounce_hours", m_showClanSeasonEndDebounceHours);
}

const bool ClientTweakParams::g_described = engine::Describe<ClientTweakParams>("ClientTweakParams");
