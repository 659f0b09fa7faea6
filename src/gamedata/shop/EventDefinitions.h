#pragma once
// What the events that the server runs look like: a hero of the month, an event with a hero of its own on the home screen, and a summon
// that features some heroes.
#include "engine/core/Vectors.h"
#include "gamedata/shop/ShownDefinition.h"

namespace ZT {
class DictSerialiser;
}

struct HeroOfTheMonthDefinition : ShownDefinition {
    engine::Vector2 m_position;
    std::string m_theme; // may be empty
    std::string m_title;
    std::string m_bannerTitle;
    engine::Vector2 m_bannerPosition;

    std::vector<std::string> GetTextures() const override;
    void Serialise(ZT::DictSerialiser& serialiser);
};

struct ContextualEventDefinition : ShownDefinition {
    std::string m_titleVariant;
    std::string m_heroId;
    engine::Vector2 m_heroPosition;
    std::string m_backgroundImage; // without one the event is never shown
    engine::Vector2 m_backgroundPosition;
    std::string m_theme; // may be empty
    engine::Vector2 m_homeButtonHeroPosition;

    std::vector<std::string> GetTextures() const override;
    bool HasRequiredTextures() const override { return !m_backgroundImage.empty() && ShownDefinition::HasRequiredTextures(); }
    void Serialise(ZT::DictSerialiser& serialiser);
};

struct SummonEventDefinition : ShownDefinition {
    std::string m_summonId;
    std::string m_widgetIcon;
    std::vector<std::string> m_featuredHeroes;
    std::string m_leftBannerHero;
    engine::Vector2 m_leftBannerHeroPos;
    std::string m_rightBannerHero;
    engine::Vector2 m_rightBannerHeroPos;
    std::string m_bannerBgImage;

    void Serialise(ZT::DictSerialiser& serialiser);
};
