#pragma once
// A small store of integers, floats, bools and texts by key, in a text file of its own. Each line carries a check value that depends on the
// device: a file that was changed by hand or comes from another device counts as empty.
#include "engine/core/Value.h"
#include <map>
#include <string>

class Prefs {
public:
    using Values = std::map<std::string, engine::Value, std::less<>>;

    explicit Prefs(const std::string& sPrefsName, bool bSaveEverySet = false); // reads its file
    void Load();
    void Save(bool force); // replaces the file in one step; after a failure the next save tries again

    // The default when there is no such key; a value of another type throws engine::ValueError.
    int GetInt(std::string_view key, int def) const { return GetValue(key, def); }
    float GetFloat(std::string_view key, float def) const { return GetValue(key, def); }
    bool GetBool(std::string_view key, bool def) const { return GetValue(key, def); }
    std::string GetString(std::string_view key, const std::string& def) const { return GetValue(key, def); }
    // A key that is empty or has an equals sign or a line break, a text with a line break, and a float that is no number or endless are refused
    // with an error in the log.
    void SetInt(const std::string& key, int val) { SetValue(key, val); }
    void SetFloat(const std::string& key, float val) { SetValue(key, val); }
    void SetBool(const std::string& key, bool val) { SetValue(key, val); }
    void SetString(const std::string& key, const std::string& val) { SetValue(key, val); }
    bool HasKey(std::string_view key) const { return m_dict.contains(key); }
    void DeleteKey(std::string_view key);
    void Clear(); // also its file
    void Copy(const Prefs& other);

    size_t Count() const { return m_dict.size(); }
    bool Dirty() const { return m_dirty; }
    bool WasRefused() const { return m_wasRefused; } // the last load found a file that it couldn't use
    bool Exists() const;                             // its file
    double LastWriteAccessUTC() const;               // seconds since 1970
    Values::const_iterator begin() const { return m_dict.begin(); }
    Values::const_iterator end() const { return m_dict.end(); }
    std::string ToString() const; // as its file would be now

    static std::string BuildPath(const std::string& sPrefsName);
    static uint32_t ComputeCheckValue(std::string_view key, std::string_view val);
    static uint32_t FNV1aHash32(std::string_view s);
    static char GetTypeCode(engine::eKind type);
    static void BlockAutoSave(bool isBlocked); // in this world only forced saves write

private:
    template <class T> T GetValue(std::string_view key, const T& def) const
    {
        const auto found = m_dict.find(key);
        if (found == m_dict.end()) return def;
        if (found->second.Kind() != engine::Value(def).Kind()) ThrowOtherType(key);
        return found->second.To<T>();
    }
    [[noreturn]] static void ThrowOtherType(std::string_view key);
    void SetValue(const std::string& key, engine::Value val);
    void Changed();
    void Parse(std::string_view text);

    const std::string m_sFilename;
    const bool m_autoSave;
    Values m_dict;
    bool m_dirty = false, m_wasRefused = false, m_hasFailed = false;
    double m_nextTry = 0; // real time before which a failed save isn't tried again unless forced
};
