#include "localserver/Documents.h"
#include "engine/core/Json.h"
#include "engine/storage/Files.h"
#include "foundation/codecs/FNV1a_32.h"
#include "foundation/Debug.h"
#include <filesystem>
#include <fmt/format.h>
#include <openssl/evp.h>

using engine::Value;

static constexpr int64_t MOST_CHANGES = 1 << 20; // bytes
static constexpr size_t MOST_NOTES = 1 << 16;
static constexpr std::string_view GONE = "null";

static std::string ChangesIn(const std::string& folder) { return folder + "/changes"; }
static std::string FileOf(const std::string& folder, const std::string& name) { return fmt::format("{}/{}.json", folder, name); }
static std::string CopyOf(const std::string& path) { return path + ".copy"; } // should the disk spoil the first

// What is only noted in passing is no reason to write: it goes along with the next change. Until when a city has lived is such a thing, for the
// same would happen there once more.
static bool IsNote(std::string_view name, std::string_view key)
{
    return name.starts_with("answers-") || name == "clock" || key == "last_active" || key == "played" ||
           (key == "until" && name.starts_with("city-"));
}

static Value ReadTree(const std::string& folder, const std::string& name)
{
    const std::string path = FileOf(folder, name);
    for (const std::string& file : {path, CopyOf(path)}) {
        if (!engine::FileExists(file)) continue;
        if (const Value tree = engine::ReadJson(engine::ReadFile(file)); tree.IsObject()) return tree;
        Debug::LogErrorFormat("{} makes no sense and is kept as {}", file, engine::PutAside(file));
    }
    engine::ListFiles(folder, "*"); // throws when the folder itself is out of reach: then nothing is unknown
    return Value::NewObject();
}

// Each line begins with a sum, by which one that was cut off is known, and is a list: document, key, value, document, key, value...
static std::string SumOf(std::string_view list) { return fmt::format("{:08x}", ZT::FNV1a_32::GetHash(list)); }

// The documents that the file of changes speaks of, as they are by now.
static std::map<std::string, Value> ReadChanged(const std::string& folder)
{
    std::map<std::string, Value> trees;
    const std::string all = engine::FileExists(ChangesIn(folder)) ? engine::ReadFile(ChangesIn(folder)) : "";
    for (size_t begin = 0, end; begin < all.size(); begin = end + 1) {
        end = std::min(all.find('\n', begin), all.size());
        const size_t list = std::min(begin + SumOf("").size(), end);
        const std::string text = all.substr(list, end - list);
        if (all.compare(begin, list - begin, SumOf(text)) != 0) continue; // never answered, for its writing was cut off
        const auto changes = engine::ReadJson(text);
        for (size_t i = 0; i + 2 < changes.Size(); i += 3) {
            const std::string name = changes[i].ToText();
            Value& tree = trees[name];
            if (tree.IsNull()) tree = ReadTree(folder, name);
            if (changes[i + 2].IsNull())
                tree.Remove(changes[i + 1].AsText());
            else
                tree.Set(changes[i + 1].AsText(), changes[i + 2]);
        }
    }
    return trees;
}

Documents::Documents(std::string folder, Preparation prepare) : m_folder(std::move(folder)), m_prepare(std::move(prepare))
{
    engine::MakeFolder(m_folder);
    for (const auto& [name, tree] : ReadChanged(m_folder)) Add(name, tree).isUnsorted = true;
    try {
        engine::DeleteLeftovers(m_folder);
        Sort();
    } catch (const std::system_error& error) { // the changes are still there
        Debug::LogErrorFormat("The server's documents can't be sorted: {}", error.what());
    }
}

Documents::~Documents()
{
    try {
        Sort();
    } catch (const std::system_error& error) {
        Debug::LogErrorFormat("The server's documents can't be sorted: {}", error.what());
    }
}

// One key of a document, and its text by now.
struct Documents::Change {
    const std::string& name;
    Document& document;
    std::string key, text;
};

void Documents::FindChanges(const std::string& name, Document& document, std::vector<Change>& changes)
{
    const auto compare = [&](std::string_view key, std::string text) {
        const Value* kept = document.kept.Find(key);
        if (text != (kept ? kept->AsText() : GONE)) changes.push_back({name, document, std::string(key), std::move(text)});
    };
    for (const auto [key, value] : document.tree.Entries()) compare(key, engine::WriteJson(value));
    for (const auto [key, text] : document.kept.Entries())
        if (!document.tree.Contains(key)) compare(key, std::string(GONE));
}

void Documents::AddTo(std::string& list, const std::vector<Change>& changes)
{
    for (const auto& [name, document, key, text] : changes) {
        list += fmt::format("{}{},{},{}", list.empty() ? "" : ",", engine::WriteJson(name), engine::WriteJson(key), text);
        document.isUnsorted = true;
    }
}

void Documents::Remember(const std::vector<Change>& changes)
{
    for (const auto& [name, document, key, text] : changes)
        if (text == GONE)
            document.kept.Remove(key);
        else
            document.kept.Set(key, text);
}

Documents::Document& Documents::Add(const std::string& name, const Value& tree)
{
    Document& document = m_documents[name];
    document = {tree, Value::NewObject()};
    for (const auto [key, value] : tree.Entries()) document.kept.Set(key, engine::WriteJson(value));
    return document;
}

void Documents::Prepare(const std::string& name, Document& document)
{
    if (!m_prepare || std::exchange(document.isPrepared, true) || document.tree.Size() == 0) return;
    m_prepare(name, document.tree);
    std::vector<Change> changes;
    FindChanges(name, document, changes);
    AddTo(m_notes, changes);
    Remember(changes);
}

Value Documents::Get(const std::string& name)
{
    if (!m_documents.contains(name)) Add(name, ReadTree(m_folder, name));
    const auto found = m_documents.find(name);
    Prepare(found->first, found->second);
    m_touched[name] = &found->second;
    return found->second.tree;
}

bool Documents::Has(const std::string& name) const
{
    const auto found = m_documents.find(name);
    return found != m_documents.end() ? found->second.tree.Size() > 0 : engine::FileExists(FileOf(m_folder, name));
}

void Documents::Keep()
{
    std::vector<Change> changes;
    for (const auto& [name, document] : m_touched) FindChanges(name, *document, changes);
    const auto isNote = [](const Change& change) { return IsNote(change.name, change.key); };
    if (std::ranges::all_of(changes, isNote) && m_notes.size() < MOST_NOTES)
        AddTo(m_notes, changes);
    else
        Write(changes);
    Remember(changes);
    m_touched.clear();
}

void Documents::Write(const std::vector<Change>& changes)
{
    if (!m_isSound || engine::FileSize(ChangesIn(m_folder)) > MOST_CHANGES) Sort();
    m_isSound = false; // should it fail
    std::string all = m_notes;
    AddTo(all, changes);
    const std::string list = fmt::format("[{}]", all);
    engine::AppendToFile(ChangesIn(m_folder), fmt::format("\n{}{}", SumOf(list), list));
    m_isSound = true;
    m_notes.clear();
}

void Documents::GoBack()
{
    for (const auto& [name, document] : m_touched) {
        document->tree.Clear();
        for (const auto [key, text] : document->kept.Entries()) document->tree.Set(key, engine::ReadJson(text.ToText()));
    }
    m_touched.clear();
}

// A file for each document, and none for the changes.
void Documents::Sort()
{
    for (auto& [name, document] : m_documents) {
        if (!document.isUnsorted) continue;
        std::string text;
        for (const auto [key, value] : document.kept.Entries())
            text += fmt::format("{}{}:{}", text.empty() ? '{' : ',', engine::WriteJson(key), value.AsText());
        const std::string path = FileOf(m_folder, name);
        for (const std::string& file : {CopyOf(path), path})
            text.empty() ? engine::DeleteFile(file) : engine::WriteFile(file, text + '}', engine::eWrite::Secret);
        document.isUnsorted = false;
    }
    engine::DeleteFile(ChangesIn(m_folder));
    m_notes.clear(); // they are in the files too
}

std::map<std::string, Value> Documents::ReadAll(const std::string& folder, std::string_view beginning)
{
    std::map<std::string, Value> trees;
    if (!std::filesystem::is_directory(folder)) return trees;
    trees = ReadChanged(folder);
    for (const std::string& path : engine::ListFiles(folder, fmt::format("{}*.json", beginning)))
        if (const std::string name = std::filesystem::path(path).stem(); !trees.contains(name)) trees[name] = ReadTree(folder, name);
    std::erase_if(trees, [&](const auto& one) { return !one.first.starts_with(beginning) || one.second.Size() == 0; });
    return trees;
}
