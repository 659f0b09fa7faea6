#include "player/Mailbox.h"
#include "engine/core/TextNumbers.h"
#include "engine/core/WorldLocal.h"
#include "foundation/serialiser/DictReader.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"

static const engine::WorldLocal<engine::Ref<Mailbox>> g_instance;

// Mail

void Mailbox::Mail::Serialise(ZT::DictReader& reader)
{
    m_screenData.Read(reader);
    reader.Serialise("locations", m_locations);
    reader.Serialise("tag", m_tag);
    reader.Serialise("read", m_isRead);
    reader.Serialise("ts", m_createdTime);
    reader.Serialise("expire", m_expireTime);
}

std::string Mailbox::Mail::UID() const { return fmt::format("{}:{}", m_tag, engine::NumberText(m_createdTime)); }
bool Mailbox::Mail::ContainsLocation(std::string_view location) const { return std::ranges::count(m_locations, location) > 0; }
bool Mailbox::Mail::HasRewards() const { return m_screenData.m_variables["rewards"].Size() > 0; }

// The mailbox

Mailbox::Mailbox()
{
    *g_instance = this;
    ServerTransactionController::RegisterResponse("SetMail", {this, &Mailbox::OnSetMail});
    ServerTransactionController::RegisterResponse("DeleteMail", {this, &Mailbox::OnDeleteMail});
    ServerTransactionController::RegisterResponse("SetMailRead", {this, &Mailbox::OnSetMailRead});
    ServerTransactionController::RegisterResponse("FetchMail", {this, &Mailbox::OnFetchMail});
}

engine::Ref<Mailbox> Mailbox::Instance() { return *g_instance; }

void Mailbox::ClearMail()
{
    m_mail.clear();
    m_readMail.clear();
    m_lastUpdateTime = -1;
}

static bool IsAt(const Mailbox::Mail& mail, std::string_view location, bool ignoreRead)
{
    return mail.ContainsLocation(location) && !(ignoreRead && mail.IsRead());
}

Mailbox::Mails Mailbox::GetMail(std::string_view location, bool ignoreRead) const
{
    Mails found;
    GetMail(location, ignoreRead, found);
    return found;
}

void Mailbox::GetMail(std::string_view location, bool ignoreRead, Mails& mailOut) const
{
    const double now = ServerTime::GetCurrentTimeInSeconds();
    std::ranges::copy_if(m_mail, std::back_inserter(mailOut),
                         [&](const auto& mail) { return IsAt(*mail, location, ignoreRead) && now < mail->GetExpireTime(); });
}

Mailbox::Mails Mailbox::GetMail(const Locations& locations) const
{
    Mails found;
    for (const auto& mail : m_mail)
        for (const std::string& location : locations)
            if (mail->ContainsLocation(location)) found.push_back(mail);
    return found;
}

int Mailbox::GetNumMail(std::string_view location, bool ignoreRead) const
{
    return int(std::ranges::count_if(m_mail, [&](const auto& mail) { return IsAt(*mail, location, ignoreRead); }));
}

int Mailbox::GetNumMail(const Locations& locations, bool ignoreRead) const
{
    int count = 0;
    for (const std::string& location : locations) count += GetNumMail(location, ignoreRead);
    return count;
}

bool Mailbox::HasMail(std::string_view location) const { return GetNumMail(location, false) > 0; }
bool Mailbox::HasUnreadMail(std::string_view location) const { return GetNumMail(location, true) > 0; }

void Mailbox::AddMailWithTagPrefix(Mails& mailOut, std::string_view tag, bool ignoreRead) const
{
    for (const auto& mail : m_mail)
        if (mail->GetTag().starts_with(tag) && !(ignoreRead && mail->IsRead()) && !std::ranges::count(mailOut, mail))
            mailOut.push_back(mail);
}

bool Mailbox::HasMailWithTagPrefix(std::string_view tag, bool ignoreRead) const
{
    Mails found;
    AddMailWithTagPrefix(found, tag, ignoreRead);
    return !found.empty();
}

void Mailbox::SetMailRead(Mail& mail)
{
    const std::string uid = mail.UID();
    mail.m_isRead = true;
    m_readMail.insert(uid);
    for (const auto& own : m_mail) // which may have come anew since a screen took it
        if (own->UID() == uid) own->m_isRead = true;
}

void Mailbox::SetMailRead(const Mails& list)
{
    for (const auto& mail : list) SetMailRead(*mail);
}

void Mailbox::DeleteMail(const Mails& list)
{
    for (const auto& deleted : list) {
        const auto found = std::ranges::find(m_mail, deleted->UID(), &Mail::UID);
        if (found == m_mail.end()) continue;
        SetMailRead(**found);
        m_mail.erase(found);
    }
}

// Pushed commands

void Mailbox::OnSetMail(const std::string& json, TransactionLogic*)
{
    Mails mail;
    ZT::DictReader(json).IterateArray("mail", [&](int, ZT::DictReader* reader) {
        if (!reader) return;
        mail.push_back(std::make_shared<Mail>());
        mail.back()->Serialise(*reader);
        if (m_readMail.contains(mail.back()->UID())) mail.back()->m_isRead = true;
    });
    m_mail = std::move(mail);
    m_lastUpdateTime = ServerTime::GetCurrentTimeInSeconds();
}

static std::vector<std::string> ReadTags(ZT::DictReader& reader)
{
    std::vector<std::string> tags;
    reader.Serialise("tags", tags);
    return tags;
}

void Mailbox::OnDeleteMail(const std::string& json, TransactionLogic*)
{
    ZT::DictReader reader(json);
    std::erase_if(m_mail, [&, tags = ReadTags(reader)](const auto& mail) {
        if (!std::ranges::count(tags, mail->GetTag())) return false;
        m_readMail.erase(mail->UID());
        return true;
    });
}

void Mailbox::OnSetMailRead(const std::string& json, TransactionLogic*)
{
    ZT::DictReader reader(json);
    const std::vector<std::string> tags = ReadTags(reader);
    for (const auto& mail : m_mail)
        if (std::ranges::count(tags, mail->GetTag())) SetMailRead(*mail);
    int index = -1;
    reader.Serialise("index", index);
    if (index >= 0 && index < int(m_mail.size())) SetMailRead(*m_mail[size_t(index)]);
}

void Mailbox::OnFetchMail(const std::string&, TransactionLogic*) { std::make_shared<GenericServerTransactionLogic>("fetchMail")->Submit(); }
