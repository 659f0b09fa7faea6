#pragma once
// What falls from the sky each day: VIPs collect what they have subscribed to, everybody else a few gems.
#include "engine/core/Component.h"
#include <memory>

class TransactionLogic;
namespace ZT {
class Variables;
}

class VIPWidget : public engine::Component {
public:
    void Refresh();
    void CollectVip();
    void CollectDailyDrop();
    void ExtendVip();

    void OnEnable() override;
    void OnDisable() override;

private:
    void FlyToTopBar();
    engine::Task UpdateVipTimer(double nextChange);
    engine::Ref<ZT::Variables> m_dd;
    engine::TaskHandle m_timer;
    std::weak_ptr<TransactionLogic> m_collecting; // until it is answered or dropped: the subscription looks as before
    static const bool g_described;
};
