#pragma once
// Takes a camera to another along a spline that a scene draws for the two. Its first and last node follow the cameras, those between stay.
#include "battleview/cameras/CameraTransition.h"
#include <string>

namespace engine {
class Spline;
}

namespace ZT::CameraManager {

class SplineTransition : public CameraTransition {
public:
    struct Way {
        std::string m_from, m_to; // ids of cameras
        float m_time = 1;
        engine::Ref<engine::Spline> m_spline;
        CurveUtils::CurveType m_transitionType = CurveUtils::CurveType::kSineInOut;
        bool m_reversable = true; // it leads back, too

        bool IsForCameras(const std::string& from, const std::string& to) const
        {
            return (m_from == from && m_to == to) || (m_reversable && m_from == to && m_to == from);
        }
        static const bool g_described;
    };

    explicit SplineTransition(Way way) : m_way(std::move(way)) {}
    bool IsFinished() const override { return m_t >= 1; }
    void Update(float seconds) override;

private:
    void Init() override;
    Way m_way;
    float m_t = 0;
    bool m_isReversed = false;
};

}
