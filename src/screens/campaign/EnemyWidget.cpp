#include "screens/campaign/EnemyWidget.h"
#include "engine/core/Describe.h"
#include "gamedata/missions/EnemyParams.h"
#include "gamedata/settings/GameSettings.h"
#include "ui/dd/Variables.h"

void EnemyWidget::Init(const std::string& defId, bool isBoss, bool)
{
    const auto enemy = defId.empty() ? nullptr : EnemyParams::Instance()->FindEnemyDefinition(defId);
    Owner().SetActive(bool(enemy));
    if (!enemy) return;
    if (!m_dd) m_dd = Get<ZT::Variables>();
    m_dd->SetVariable("is_large", enemy->m_largeOnEnemiesScreen);
    m_dd->SetVariable("id", defId);
    m_dd->SetVariable("image_id", GetPicture(*enemy));
    m_dd->SetVariable("element", enemy->m_element);
    m_dd->SetVariable("color", GameSettings::Instance()->GetColor(enemy->m_element));
    m_dd->SetVariable("is_boss", isBoss);
}

std::string EnemyWidget::GetPicture(const EnemyDefinition& enemy)
{
    if (enemy.m_largeOnEnemiesScreen) return "Textures/TitanEnemies/" + enemy.m_frontendImage;
    return "Textures/HerosCropped/" + (enemy.m_image.empty() ? enemy.m_id : enemy.m_image);
}

const bool EnemyWidget::g_described = engine::Describe<EnemyWidget>("EnemyWidget").Requires<ZT::Variables>();
