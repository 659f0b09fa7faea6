#include "screens/clan/buffs/ClanBuffItem.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/text/Localization.h"
#include "player/base/BaseData.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerResources.h"
#include "player/versus/WarData.h"
#include "requests/chat/KibChatController.h"
#include "requests/ClanBuffRequests.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"
#include "ui/shared/ConfirmationDialog.h"
#include "ui/UiUtils.h"
#include <cmath>

using engine::Describe, engine::Value, ZT::Localization;

static PlayerClanData& Clan() { return *PlayerData::GetClanData(); }
static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }

// The bar

void ClanBuffItem::Explain(std::string description) { engine::Notice::Show(m_dd->GetString(description, "")); }

void ClanBuffItem::Awake()
{
    m_dd = Get<ZT::Variables>();
    if (const auto ticker = GetBelow<ClanBuffDonationTicker>(true)) ticker->SetCategory(m_category);
    for (size_t i = 0; i < m_bar->Owner().ChildCount(); ++i)
        if (const auto section = m_bar->Owner().Child(i).Get<ClanBuffBarSection>()) m_segments.push_back(section);
}

void ClanBuffItem::Init()
{
    m_categoryDefinition = ClanBuffParams::Instance()->GetCategoryDefinition(m_category);
    if (!m_dd || !m_categoryDefinition) return;
    m_dd->SetVariable("category", m_category);
    const auto& levels = m_categoryDefinition->m_levels;
    for (size_t i = 0; i < levels.size(); ++i) {
        m_dd->SetVariable(fmt::format("buff_id_{}", i + 1), std::string(engine::EnumText(levels[i].m_buffType)));
        m_dd->SetVariable(fmt::format("buff_desc_{}", i + 1), ClanBuffParams::Instance()->GetBuffDescription(levels[i].m_buffType));
    }
    Refresh();
    ZT::UiUtils::ForceRebuildLayoutImmediate(*m_bar);
    RefreshScroll(true);
}

void ClanBuffItem::Update()
{
    if (!m_categoryDefinition) return;
    Refresh();
    if (m_scrollUpdateState == eScrollUpdateState::NextFrame) RefreshScroll(false);
}

const ClanBuff* ClanBuffItem::FindBuff() const
{
    const auto& clan = Clan().GetPlayerClan();
    return clan ? clan->GetBuff(m_category) : nullptr;
}

// Listeners rest while nothing changes.
template <class T> void ClanBuffItem::Show(std::string_view variable, const T& value)
{
    if (Value wanted(value); m_dd->GetVariable(variable) != wanted) m_dd->SetVariable(variable, std::move(wanted));
}

void ClanBuffItem::Refresh()
{
    const ClanBuff* buff = FindBuff();
    const auto& levels = m_categoryDefinition->m_levels;
    const size_t count = std::min(m_segments.size(), levels.size());
    if (!buff || count == 0) return;
    const bool hasArrived = buff->ExpireTS() > m_lastExpireTime || buff->Lock() > m_lastLockCount;
    if (m_scrollUpdateState == eScrollUpdateState::AfterNextRefresh && hasArrived) m_scrollUpdateState = eScrollUpdateState::NextFrame;
    m_lastExpireTime = buff->ExpireTS();
    m_lastLockCount = buff->Lock();

    const int level = std::min(buff->GetLevel(), int(levels.size()) - 1); // the server may know more
    const double left = buff->ExpireTS() - Now();
    const size_t current = left <= 0 ? 0 : std::min(size_t(m_categoryDefinition->GetLevelSegment(left)), count - 1);
    if (m_dd->GetInt("current_segment", int(current)) != int(current)) m_scrollUpdateState = eScrollUpdateState::NextFrame;
    Show("is_active", level >= 0);
    Show("num_buffs", int(levels.size()));
    Show("level", level);
    Show("current_segment", int(current));
    Show("expire_ts", buff->ExpireTS() - (level > 0 ? double(levels[size_t(level)].StartTime) : 0));
    Show("can_donate", CanDonate());
    ShowSections(*buff, level, current);
}

// Between wars there is nothing to defend.
bool ClanBuffItem::CanDonate() const
{
    if (m_category != eClanBuffCategory::war) return true;
    using enum WarData::eState;
    const WarData::eState state = Clan().GetWarData().State();
    return state != INACTIVE && state != PROCESSING && state != FINISHED;
}

// Rounded, so that the picture only changes now and then.
static float Round(float part)
{
    constexpr float STEPS = 500;
    return std::round(std::clamp(part, 0.f, 1.f) * STEPS) / STEPS;
}

void ClanBuffItem::ShowSections(const ClanBuff& buff, int level, size_t current)
{
    const auto& now = m_categoryDefinition->m_levels[current];
    const float time = float(buff.ExpireTS() - Now()) - now.StartTime;
    const float part = level < 0 ? (now.m_tokens > 0 ? float(buff.Activate()) / float(now.m_tokens) : 0)
                                 : (now.m_activeTime > 0 ? time / now.m_activeTime : 0);
    for (size_t i = 0; i < m_segments.size(); ++i) {
        ClanBuffBarSection::State state{.m_percentage = i < current ? 1.f : 0.f, .m_isActive = i <= current && level >= int(i)};
        if (i == current) {
            state.m_percentage = Round(part);
            state.m_tokens = level < 0 ? buff.Activate() : int(std::clamp(part, 0.f, 1.f) * float(now.m_tokens));
            state.m_targetTokens = now.m_tokens;
            state.m_isCurrent = true;
        }
        m_segments[i]->Init(int(i), state);
    }
}

void ClanBuffBarSection::Init(int index, const State& state)
{
    if (state == m_state) return;
    m_state = state;
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("percent", state.m_percentage);
    dd.SetVariable("tokens", state.m_tokens);
    dd.SetVariable("target_tokens", state.m_targetTokens);
    dd.SetVariable("is_current_section", state.m_isCurrent);
    dd.SetVariable("is_active", state.m_isActive);
    dd.SetVariable("index", index + 1);
    dd.SetVariable("lock_state", index == 0 ? "off" : state.m_isActive || state.m_isCurrent ? "unlocked" : "locked");
}

void ClanBuffBarSection::OnPointerDown(engine::PointerEventData& data)
{
    if (const auto bar = GetAbove<ClanBuffItem>()) bar->OnPointerDown(data);
}

const bool ClanBuffBarSection::g_described = Describe<ClanBuffBarSection>("ClanBuffBarSection").Requires<ZT::Variables>();

// Its view

// The whole of the current section is seen, the further to the left the fuller it is, in quarters.
float ClanBuffItem::GetScrollTarget() const
{
    constexpr float STEPS = 4;
    const size_t current = std::min(size_t(std::max(m_dd->GetInt("current_segment", 0), 0)), m_segments.size() - 1);
    const engine::Rect view = m_bar->ParentRect()->LocalRect(), bar = m_bar->LocalRect();
    const auto& section = engine::RectTransform::Of(*m_segments[current]);
    const engine::Rect place = section.LocalRect();
    const float full = std::floor(STEPS * m_segments[current]->Percentage()) / STEPS;
    const float wanted = std::lerp(view.XMax() - place.width, view.x, full) - (section.LocalPosition().x + place.x);
    const float first = view.x - bar.x;
    return std::clamp(wanted, std::min(view.XMax() - bar.XMax(), first), first);
}

void ClanBuffItem::RefreshScroll(bool snap)
{
    constexpr float SPEED = 300; // units a second
    if (m_segments.empty()) return;
    engine::Vector3 position = m_bar->LocalPosition();
    const float target = GetScrollTarget(), way = target - position.x;
    const float step = snap ? std::abs(way) : SPEED * engine::World::Current().DeltaTime();
    position.x = std::abs(way) <= step ? target : position.x + std::copysign(step, way);
    m_bar->SetLocalPosition(position);
    m_scrollUpdateState = position.x == target ? eScrollUpdateState::Off : eScrollUpdateState::NextFrame;
}

// Giving

bool ClanBuffItem::HasNoClanTokens(eResourceType kind)
{
    if (PlayerData::GetResources()->GetResource(kind) > 0) return false;
    const bool hasForge = !PlayerData::GetBase()->GetBuildings(eBuildingType::forge).empty();
    ConfirmationDialog::Instance()->Tell(
        "TEXT_InsufficientClanTokens",
        Localization::Format(hasForge ? "TEXT_InsufficientClanTokensXGoToTechLab" : "TEXT_InsufficientClanTokensXBuildTechLab",
                             Localization::Get("TEXT_ResourceName_" + engine::EnumText(kind))));
    return true;
}

void ClanBuffItem::Donate(bool isSmall)
{
    if (HasNoClanTokens(isSmall ? eResourceType::clan_buff_tokens : eResourceType::clan_buff_tokens_lg)) return;
    std::make_shared<DonateToClanBuffLogic>(m_category, isSmall)->Submit();
    m_scrollUpdateState = eScrollUpdateState::AfterNextRefresh;
}

const bool ClanBuffItem::g_described = Describe<ClanBuffItem>("ClanBuffItem")
                                           .Set<&ClanBuffItem::m_category>("category")
                                           .Set<&ClanBuffItem::m_bar>("bar")
                                           .On<&ClanBuffItem::Explain>("Explain")
                                           .On<&ClanBuffItem::OnDonateSmallClicked>("OnDonateSmallClicked")
                                           .On<&ClanBuffItem::OnDonateLargeClicked>("OnDonateLargeClicked")
                                           .Requires<ZT::Variables>();

// Who gives

void ClanBuffDonationTicker::OnEnable()
{
    m_messages.clear();
    m_items = Owner().GetAllBelow<ZT::Variables>(true);
    for (const auto& item : m_items) item->Owner().SetActive(false);
    if (const auto chat = KibChatController::Instance()) chat->m_messageRecievedEvents.Add(this, &ClanBuffDonationTicker::OnNotification);
}

void ClanBuffDonationTicker::OnDisable()
{
    if (const auto chat = KibChatController::Instance())
        chat->m_messageRecievedEvents.Remove(this, &ClanBuffDonationTicker::OnNotification);
    m_messages.clear();
}

void ClanBuffDonationTicker::OnNotification(const Message& message, const ChatRoom::Messages&)
{
    const bool isGift = message->m_type == "buff" || message->m_type == "buff_lg";
    if (!isGift || message->GetStringData("category") != engine::EnumText(m_category)) return;
    m_messages.push_back(message);
    if (!m_show) StartTask(m_show, ShowDonations());
}

engine::Task ClanBuffDonationTicker::ShowDonations()
{
    constexpr float FIRST_PAUSE = 0.5f; // seconds
    const auto findFree = [this] {
        const auto free = std::ranges::find_if(m_items, [](const auto& item) { return item && !item->Owner().IsActiveSelf(); });
        return free == m_items.end() ? engine::Ref<ZT::Variables>() : *free;
    };
    co_await engine::Seconds(FIRST_PAUSE);
    while (!m_messages.empty()) {
        const Message message = m_messages.front();
        m_messages.pop_front();
        co_await engine::Until([&] { return bool(findFree()); });
        const auto item = findFree();
        item->SetVariable("category", message->GetStringData("category"));
        item->SetVariable("is_large", message->m_type == "buff_lg");
        item->SetVariable("name", message->GetStringData("name"));
        item->Owner().SetActive(true);
        co_await engine::Seconds(m_showTime);
    }
}

const bool ClanBuffDonationTicker::g_described =
    Describe<ClanBuffDonationTicker>("ClanBuffDonationTicker").Set<&ClanBuffDonationTicker::m_showTime>("show_time");
