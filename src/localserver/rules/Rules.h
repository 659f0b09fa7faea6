#pragma once
// What the server does for each request: one short function, listed by topic. Below stands what several topics share.
//
// What a player keeps, a slogan for instance, passes two places when only one screen shows it:
//     a rule here                static void Slogan(Call& call)
//                                {
//                                    if (call.m_body.Contains("slogan")) call.State().Set("slogan", call.Text("slogan"));
//                                    call.m_own.Set("slogan", call.State()["slogan"]); // null while there is none
//                                }
//     the screen                 asks with a GenericServerTransactionLogic("slogan") when it opens, and with the new one when it changes
// What other screens or rules read too is there from the login on. It passes three more:
//     Account::NewState          state.Set("slogan", ""); accounts that are older than it get it from there too
//     PushAll in Session.cpp     call.Push("setSlogan", ...); at each login
//     a part of PlayerData       Handle("setSlogan", &PlayerSlogan::SetSlogan); PlayerProgress is a small one
#include "localserver/Call.h"
#include "rules/FuelTank.h"

struct MissionDefinition;

constexpr double DAY = 86400, WEEK = 7 * DAY, MONTH = 30 * DAY; // seconds

using Rule = void (*)(Call&);
using Rules = std::vector<std::pair<std::string_view, Rule>>;
const Rules& SessionRules();
const Rules& BaseRules();
const Rules& WorkshopRules();
const Rules& MissionRules();
const Rules& QuestRules();
const Rules& HeroRules();
const Rules& CarRules();
const Rules& EquipmentRules();
const Rules& SummonRules();
const Rules& GoalRules();
const Rules& ChestRules();
const Rules& MarketRules();
const Rules& ShopRules();
const Rules& ClanRules();
const Rules& WarRules();
const Rules& TitanRules();
const Rules& FlagRules();
const Rules& ChatRules();
const Rules& RaidRules();

// What the server deals out for a while: each makes new what has ended, and pushes all of it.
void DealGoals(Call& call);
void DealQuests(Call& call);
void DealMarket(Call& call);
void DealOffers(Call& call);
void DealEvents(Call& call);
std::string HeroOfTheMonth(const Call& call);
std::string RunningCall(const Call& call); // the event, empty while there is none

// Missions
void SpendFuel(Call& call, eFuelType type, int units);                      // refuses when there is less
engine::Value MissionRewards(Call& call, const MissionDefinition& mission); // cash, metal and recruits
void AddTo(const engine::Value& rewards, const engine::Value& more);
// On the screen that follows a mission; its own prize waits on the map.
void ShowResults(Call& call, const engine::Value& rewards, const engine::Value& prize = {});
void StartBattle(Call& call, int fuel); // of the campaign, or of a quest
void SetOut(Call& call);                // into a battle of any kind
// What it used up, and whom it counts as beaten. False when the game tells again what is known already.
bool ComeHome(Call& call); // false for news of a battle that is over already
bool EndBattle(Call& call);
void FillChest(Call& call, std::string_view type, int beaten);

constexpr const char* TOWED_HOME = "towed_home"; // the letter to who closed the game in the middle of a battle
void DropLetter(Call& call, std::string_view id);

// Raids
int TrophiesOf(const Account& account);
engine::Value TeamOf(const Account& account, std::string_view team); // as others meet it: {"team": [...], "cars": [...]}
void CatchUpWithRaids(Call& call);                                   // for who was away

// Lessons by their place among all. Some make the first of a thing free.
constexpr int LEVEL_UP_LESSON = 11, FORGE_LESSON = 19, COMPONENT_LESSON = 26;

void ExtendSubscription(Call& call, std::string_view type, int days);

// Gems for not waiting: the game takes what it showed, which may be a minute old. Only who is still learning gets it for less.
constexpr double PRICE_IS_SHOWN = 60; // seconds
void PayToSkip(Call& call, int gems, int price);
