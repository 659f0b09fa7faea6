#pragma once
// Tells a new player what the first full hero, the first bomb and the first gem are for: a hand taps at it until it was used once. After that
// it never comes again. Its first child is what is seen, and of that the first is the hand; "special_hint" has the words.
#include "engine/core/SceneObject.h"
#include <array>
#include <vector>

class MatchItem;
class PlayerHeroWidget;

class SpecialHint : public engine::Component {
public:
    void OnSpecialFired();

    void OnEnable() override;
    void LateUpdate() override;

private:
    enum eThing { HERO, BOMB, GEM, THINGS };

    void Learn(eThing thing);
    engine::SceneObject* FindNext(); // what is to be tapped
    void Say(eThing thing, std::string_view name = {});

    std::array<bool, THINGS> m_isKnown{};
    std::vector<engine::Ref<PlayerHeroWidget>> m_portraits;
    engine::Ref<PlayerHeroWidget> m_hero; // at whom it points
    engine::Ref<MatchItem> m_tile;        // or at what,
    eThing m_inTile = BOMB;               // and what is in it
    static const bool g_described;
};
