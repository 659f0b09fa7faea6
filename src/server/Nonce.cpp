/*
 * Raises a counter kept per world before returning it: 1, 2, 3.
 */
#include "server/Nonce.h"
#include "engine/core/WorldLocal.h"

static const engine::WorldLocal<int> g_last;

int Nonce::GetNonce() { return ++*g_last; }
