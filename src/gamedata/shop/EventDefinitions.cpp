#include "gamedata/shop/EventDefinitions.h"
#include "foundation/serialiser/DictSerialiser.h"

static void AddTexture(std::vector<std::string>& textures, const char* folder, const std::string& name)
{
    if (!name.empty()) textures.push_back(folder + name);
}

std::vector<std::string> HeroOfTheMonthDefinition::GetTextures() const
{
    std::vector<std::string> textures;
    AddTexture(textures, "HOTMThemes/", m_theme);
    return textures;
}

void HeroOfTheMonthDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("def_id", m_defId);
    serialiser.Serialise("position", m_position);
    serialiser.Serialise("theme", m_theme);
    serialiser.Serialise("title", m_title);
    serialiser.Serialise("banner_title", m_bannerTitle);
    serialiser.Serialise("banner_position", m_bannerPosition);
}

std::vector<std::string> ContextualEventDefinition::GetTextures() const
{
    std::vector<std::string> textures;
    AddTexture(textures, "ContextualEventThemes/", m_theme);
    AddTexture(textures, "ContextualEventThemes/", m_backgroundImage);
    return textures;
}

void ContextualEventDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("def_id", m_defId);
    serialiser.Serialise("title_variant", m_titleVariant);
    serialiser.Serialise("hero_id", m_heroId);
    serialiser.Serialise("hero_position", m_heroPosition);
    serialiser.Serialise("bg_image", m_backgroundImage);
    serialiser.Serialise("background_pos", m_backgroundPosition);
    serialiser.Serialise("theme", m_theme);
    serialiser.Serialise("home_button_hero_pos", m_homeButtonHeroPosition);
}

void SummonEventDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("def_id", m_defId);
    serialiser.Serialise("summon_id", m_summonId);
    serialiser.Serialise("widget_icon", m_widgetIcon);
    serialiser.Serialise("featured_heroes", m_featuredHeroes);
    serialiser.Serialise("left_banner_hero", m_leftBannerHero);
    serialiser.Serialise("left_banner_hero_pos", m_leftBannerHeroPos);
    serialiser.Serialise("right_banner_hero", m_rightBannerHero);
    serialiser.Serialise("right_banner_hero_pos", m_rightBannerHeroPos);
    serialiser.Serialise("banner_bg_image", m_bannerBgImage);
}
