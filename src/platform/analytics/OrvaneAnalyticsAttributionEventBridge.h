#pragma once
// What the attribution service calls when it knows, or fails to find out, which advert brought the player here.
#include "engine/core/Event.h"
#include "engine/core/Value.h"

class OrvaneAnalyticsAttributionEventBridge : public engine::Component {
public:
    // Success and what was told; after a failure "error" with its text.
    engine::Event<bool, const engine::Value&> OnDidReceiveConversionData, OnAppOpenAttribution;

    void onConversionDataSuccess(const std::string& text);
    void onConversionDataFail(const std::string& error);
    void onAppOpenAttribution(const std::string& text);
    void onAppOpenAttributionFailure(const std::string& error);

private:
    static const bool g_described;
};
