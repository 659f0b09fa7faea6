#pragma once
// Lets the player join a clan, while he waits. When it is gone or full he is told so on the stack "overlay".
#include "engine/core/Event.h"

void JoinClan(int clanId, engine::Action<> answer); // once it is clear, and he has read what there was to tell
