#pragma once
// Notes which car models were seen in each stage, for the panel's section "Car Usage". A LicensedCar stands on a model and reports it.
#include "foundation/scene/SceneSingleton.h"
#include "mission/MissionTools.h"
#include <string>
#include <vector>

class LicensedCar : public engine::Component {
public:
    std::string m_carName;
    bool m_track = true;
    void OnEnable() override;
    void OnDisable() override;

private:
    static const bool g_described;
};

class LicensedCarTracker : public ZT::SceneSingleton<LicensedCarTracker>, public StageNotes {
public:
    struct Stage {
        std::string m_name;
        bool m_isEnvironment; // cars that stand there don't drive on into the next one
        std::vector<std::string> m_carsUsed{};
    };
    void NewStage(const std::string& name, bool isEnvironment) override;
    void AddCar(LicensedCar& car); // before the first stage nobody asks for it
    void RemoveCar(LicensedCar& car);
    void TrackCar(const std::string& name);
    const std::vector<Stage>& Stages() const { return m_stages; }

    void Awake() override;
    void Start() override;
    void OnDestroy() override;

private:
    void OnRenderDebugGUI();
    std::vector<Stage> m_stages;
    std::vector<engine::Ref<LicensedCar>> m_activeCars;
    static const bool g_described;
};
