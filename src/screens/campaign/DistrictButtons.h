#pragma once
// The districts that lead on from the maps. A district that the last mission has opened stays locked until its map is there, and then opens.
#include "engine/core/Component.h"
#include "ui/lists/IGridPopulatorItem.h"
#include <string>

namespace ZT {
class Variables;
}

// What both maps share.
class DistrictButton : public engine::Component {
public:
    void TellWhatOpens() const; // it is locked, and the player has pressed it

    void Awake() override;

protected:
    static int CurrentDistrict();                // of the next mission, or of the last one when all are won
    static bool CanServerPlay(int district);     // else the player is asked to update
    engine::Task Unlock(std::string screenName); // once the player sees it there
    virtual bool IsInView() const { return true; }
    engine::Ref<ZT::Variables> m_dd;
    int m_districtIndex = 0; // counted through all chapters
};

// On the map of the whole city. Its object is named by the number of the district.
class CityDistrictButton : public DistrictButton {
public:
    void GoToDistrict();

    void Awake() override;

private:
    void OnTransitionInStarted();
    static const bool g_described;
};

// In a chapter of the campaign. It also tells of rewards that wait there, and whether all stars have been won.
class ChapterDistrictButton : public DistrictButton, public ZT::IGridPopulatorItem {
public:
    int DistrictIndex() const { return m_districtIndex; }
    void Refresh();
    void GoToDistrict();

    void OnInitItem(const engine::Value& data) override;

private:
    bool IsInView() const override;
    static const bool g_described;
};
