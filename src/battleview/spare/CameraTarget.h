#pragma once
// Makes its object known to cameras by an id, so that they can follow it or look at it.
#include "engine/core/Component.h"
#include <string>

namespace ZT::CameraManager {

class CameraTarget : public engine::Component {
public:
    const std::string& ID() const { return m_id; }
    void SetID(std::string id); // it stays known by the one before, too

    void Start() override;

private:
    std::string m_id;
    static const bool g_described;
};

}
