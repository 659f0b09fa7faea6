#pragma once
// What the rules about buildings share.
#include "localserver/rules/Rules.h"

const engine::Value& BuildingsOf(Call& call, std::string_view type);
engine::Value FindBuilding(Call& call, std::string_view type, int index); // refuses when there is none
void EmptyQueue(const engine::Value& workshop);
