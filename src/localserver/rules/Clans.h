#pragma once
// What the rules about clans share. Whoever looks at the city first learns what happened there meanwhile, and tells the game of it last:
//     City city = CityAround(call);
//     city.Join(clan, call.Player().Id());
//     TellNews(call, city);
#include "localserver/city/City.h"
#include "localserver/rules/Rules.h"

bool HasCity(const Call& call); // who can neither raid nor have a clan yet has met nobody
City CityAround(Call& call);
void TellNews(Call& call, City& city);
void PushClan(Call& call, City& city);        // all that the game knows of the player's clan, or that he has none
void PushCalls(Call& call, const City& city); // for help, and to be let in
void CatchUpWithClan(Call& call);             // for who was away
void SendWarLetters(Call& call, City& city);  // how a war has ended, and chests that the clan has filled
void RewardTitans(Call& call, City& city);    // those that are beaten count, and the chests that they have filled arrive
bool HasClan(const Call& call);
bool IsFlagUp(Call& call, eClanBuffCategory category, eClanBuffType effect); // for the player
void PushOwnBuffs(Call& call);                                               // when the player last took what the flags give to each

// For who has a clan: the others lend a hand at what he builds.
void AskClanForHelp(Call& call, std::string_view building, int index, double finish);
void ShortenHelp(Call& call); // what the player builds is finished sooner, or already
