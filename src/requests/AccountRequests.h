#pragma once
// Requests about the player's account, device, lessons and mail.
#include "gamedata/GameEnums.h"
#include "player/Mailbox.h"
#include "requests/chat/ChatRoom.h"
#include "server/TransactionLogic.h"

class GetDevicePerformanceLogic : public Request<"getDevicePerformance"> {
public:
protected:
    void GetData(ZT::DictWriter& writer) override;
    bool HandleResponse(const std::string& json) override;

private:
    eDevicePerformance m_performance = eDevicePerformance::UNKNOWN;
};

class ReportPlayerLogic : public Request<"reportPlayer"> { // for a line of the chat; those before it go with it
public:
    ReportPlayerLogic(const ChatRoom::Message& message, const std::string& violationType);
};

class SetPlayerNameLogic : public Request<"setPlayerName"> {
public:
    enum class eResult { INVALID, SUCCESS, NOT_PERMITTED, NOT_AVAILABLE, NAME_NEEDS_CONFIRM };
    static std::string OfferedName(); // for who has none yet: as the games service knows him, or a usual one
    SetPlayerNameLogic(std::string_view name, bool rejectBadWords);
    eResult GetResult() const { return m_result; }
    const std::string& PlayerName() const { return m_playerName; }                     // as the server took it, after a success
    const std::vector<std::string>& GetAlternatives() const { return m_alternatives; } // that it offers otherwise

protected:
    void GetData(ZT::DictWriter& writer) override;
    bool HandleResponse(const std::string& json) override;

private:
    std::string m_playerName;
    bool m_rejectBadWords;
    std::vector<std::string> m_alternatives;
    eResult m_result = eResult::INVALID;
};
ENUM_NAMES(SetPlayerNameLogic::eResult, INVALID, SUCCESS, NOT_PERMITTED, NOT_AVAILABLE, NAME_NEEDS_CONFIRM)

class SetPlayerAvatarLogic : public Request<"setPlayerAvatar"> {
public:
    explicit SetPlayerAvatarLogic(int avatar) : m_avatar(avatar) {}

protected:
    void GetData(ZT::DictWriter& writer) override { writer.Serialise("avatar", m_avatar); }
    void Apply() override;

private:
    const int m_avatar;
};

class UpdateMailLogic : public Request<"updateMail"> {
public:
    UpdateMailLogic(Mailbox::Mails mail, bool deleteMail) : m_mail(std::move(mail)), m_deleteMail(deleteMail) {}

protected:
    void GetData(ZT::DictWriter& writer) override;
    void Apply() override;

private:
    const Mailbox::Mails m_mail;
    const bool m_deleteMail;
};
