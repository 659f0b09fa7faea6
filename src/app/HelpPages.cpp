#include "app/HelpPages.h"
#include "server/http/HttpUtils.h"

void HelpPages::ShowFAQs(const engine::Value&) { HttpUtils::OpenWebPage("/help"); }
