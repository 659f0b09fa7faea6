#pragma once
// Makes an object a screen that the manager can show; the object's name is the screen's name. A screen names the layers that it needs. They
// mostly lie below it, but several screens may share one.
//
//     <object name="HomeScreen" rect="stretch">
//       <ZT.FEScreen layers="HomeLayer TopBarLayer"/> <HomeScreen/>
//       <use template="Frontend/Layer" name="HomeLayer"> ... </use>
//     </object>
//
// The screen's own class answers what it needs of "OnFocus", "OnUnfocus", "OnTransitionInStarted", "OnTransitionInFinished",
// "OnTransitionOutStarted", "OnTransitionOutFinished", "OnUpdateCurrent" and "OnBackButton".
#include "ui/screens/WhileShown.h"
#include <string>
#include <string_view>
#include <vector>

namespace ZT {

class FEScreen : public engine::Component {
public:
    const std::vector<std::string>& ActiveLayers() const { return m_activeLayers; }
    bool IsLayerRequired(std::string_view layerName) const;
    bool HasFocus() const { return m_hasFocus; }
    bool SharesFocus() const { return m_sharesFocus; }           // the screen below keeps the focus too
    const std::string& StackName() const { return m_stackName; } // on which it was pushed last
    void SetStackName(std::string name) { m_stackName = std::move(name); }
    Visit& CurrentVisit() { return m_visit; }

    void RemoveScreen(); // from the default stack

    // The manager's calls.
    void SetFocus(bool focus);
    void TransitionIn();
    void TransitionInFinished();
    void TransitionOut();
    void TransitionOutFinished();
    void UpdateCurrent();
    void BackButtonPressed();

    void Start() override;
    void OnDestroy() override;

private:
    engine::Task WaitToComeIn();
    std::vector<std::string> m_activeLayers;
    std::string m_stackName;
    Visit m_visit;
    bool m_hasFocus = false, m_sharesFocus = false;
    static const bool g_described;
};

}
