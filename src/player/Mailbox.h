#pragma once
// The player's mail: messages, prizes and notices that the server lays at named places of the game ("inbox", "chest_collect", a mission's
// id). The player's state owns it; the server replaces the list, and what the player has read here stays read.
#include "engine/core/Object.h"
#include "gamedata/settings/GenericScreenData.h"
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class TransactionLogic;
namespace ZT {
class DictReader;
}

class Mailbox : public engine::Object {
public:
    class Mail {
    public:
        void Serialise(ZT::DictReader& reader);
        std::string UID() const; // its tag and time: the same tag at another time is another mail
        const std::string& GetTag() const { return m_tag; }
        double GetExpireTime() const { return m_expireTime; }
        double GetCreatedTime() const { return m_createdTime; }
        bool IsRead() const { return m_isRead; }
        bool ContainsLocation(std::string_view location) const;
        bool HasRewards() const;
        const ZT::GenericScreenData& GetScreenData() const { return m_screenData; }

    private:
        friend class Mailbox;
        ZT::GenericScreenData m_screenData;
        std::vector<std::string> m_locations;
        std::string m_tag;
        bool m_isRead = false;
        double m_createdTime = 0, m_expireTime = 0;
    };
    using Mails = std::vector<std::shared_ptr<Mail>>;
    using Locations = std::vector<std::string>;

    Mailbox();
    static engine::Ref<Mailbox> Instance(); // the one made last

    Mails GetMail(std::string_view location, bool ignoreRead) const; // without what has expired
    void GetMail(std::string_view location, bool ignoreRead, Mails& mailOut) const;
    Mails GetMail(const Locations& locations) const; // also what is read or has expired, once for each of its places
    int GetNumMail(std::string_view location, bool ignoreRead) const;
    int GetNumMail(const Locations& locations, bool ignoreRead) const;
    bool HasMail(std::string_view location) const;
    bool HasUnreadMail(std::string_view location) const;
    void AddMailWithTagPrefix(Mails& mailOut, std::string_view tag, bool ignoreRead) const;
    bool HasMailWithTagPrefix(std::string_view tag, bool ignoreRead) const;
    double GetTimeLastUpdated() const { return m_lastUpdateTime; } // by the server's clock; -1 before the first mail

    void SetMailRead(Mail& mail);
    void SetMailRead(const Mails& mail);
    void DeleteMail(const Mails& mail);
    void ClearMail();

private:
    void OnSetMail(const std::string& json, TransactionLogic* logic);
    void OnDeleteMail(const std::string& json, TransactionLogic* logic);
    void OnSetMailRead(const std::string& json, TransactionLogic* logic);
    void OnFetchMail(const std::string& json, TransactionLogic* logic);

    Mails m_mail;
    std::set<std::string> m_readMail;
    double m_lastUpdateTime = -1;
};

namespace PlayerData {
Mailbox* GetMailbox();
}
