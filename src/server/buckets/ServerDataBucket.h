#pragma once
// A named set of data that the server pushes and screens and graphs read, with the time until which it is fresh.
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class ServerDataBucket : public std::enable_shared_from_this<ServerDataBucket> {
public:
    static constexpr double NEVER_EXPIRES = -1;
    using OnBucketUpdatedDelegate = engine::Action<ServerDataBucket&>;
    using Callbacks = std::vector<OnBucketUpdatedDelegate>;

    ServerDataBucket(std::string id, std::shared_ptr<Callbacks> callbacks) : m_id(std::move(id)), m_updatedCallbacks(std::move(callbacks))
    {
    }

    const std::string& GetId() const { return m_id; }
    const engine::Value& GetData() const { return m_data; } // an object, or null
    bool HasData() const { return !m_data.IsNull(); }
    bool IsDataValid() const;                                   // there is some, and it hasn't expired
    double GetExpireTime() const { return m_validUntil; }       // by the server's clock
    double GetTimeLastUpdated() const { return m_updatedTime; } // seconds since the start

    void SetData(double timeout, const engine::Value& data);
    void UpdateData(const engine::Value& data); // the keys that it names
    void UpdateData();                          // tells everybody again
    void Clear() { m_data = {}; }               // tells nobody
    void SetTimout(double timeout) { m_validUntil = timeout; }

    // Numbers of any kind are converted. Without a default the key must be there, or a ValueError is thrown.
    bool ContainsKey(std::string_view key) const { return m_data.Contains(key); }
    const engine::Value& GetObject(std::string_view key) const { return m_data[key]; } // null when the key is missing
    int GetInt(std::string_view key) const { return Need(key).ToInt32(); }
    int GetInt(std::string_view key, int defaultVal) const { return ContainsKey(key) ? GetInt(key) : defaultVal; }
    float GetFloat(std::string_view key) const { return Need(key).ToFloat(); }
    double GetDouble(std::string_view key) const { return Need(key).ToDouble(); }
    std::string GetString(std::string_view key) const { return std::string(Need(key).AsText()); } // empty when it is no text
    std::string GetString(std::string_view key, std::string_view defaultVal) const;
    template <engine::NamedEnum E> E GetEnum(std::string_view key) const { return Need(key).To<E>(); }
    std::vector<std::string> GetStringList(std::string_view key) const;
    std::vector<int> GetIntList(std::string_view key) const;
    engine::Value GetArrayList(std::string_view key) const; // null when it is no list

private:
    const engine::Value& Need(std::string_view key) const;
    void SendUpdatedMessages();

    const std::string m_id;
    double m_validUntil = NEVER_EXPIRES;
    double m_updatedTime = 0;
    engine::Value m_data;
    const std::shared_ptr<Callbacks> m_updatedCallbacks; // the controller's, which may stand before the bucket does
};
