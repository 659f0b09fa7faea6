#pragma once
// All that the server knows lies in documents. Each has a name ("account-1", "clan-12") and is a tree that the rules read and change in place;
// it is read at its first touch. What a request has changed, in however many of them, is kept in one step: all of it or nothing, also when the
// machine is switched off meanwhile. An empty document doesn't exist, so clearing one is how it ends.
//
//     const Value clan = documents.Get("clan-12");
//     clan["members"].Add(7);
//     documents.Keep(); // or GoBack()
//
// What goes from one document into another is copied, or both would show the same branch. Each key of a document is written by itself when it
// has changed: what changes often and what is large belong under different keys. The changes go to the end of one file, "changes"; at times they are sorted into a file for each document, which people can read.
#include "engine/core/Value.h"
#include <functional>
#include <map>
#include <string>
#include <vector>

class Documents {
public:
    using Value = engine::Value;
    using Preparation = std::function<void(const std::string& name, const Value& tree)>; // what was read, before anybody sees it

    explicit Documents(std::string folder, Preparation prepare = {});
    ~Documents(); // each document is in its own file then
    Documents(const Documents&) = delete;

    // An empty object when there is nothing of that name. To be asked for anew after each of the two below.
    Value Get(const std::string& name);
    bool Has(const std::string& name) const; // leaves no trace, whatever strangers ask for
    void Keep();                             // all changes since the last time; throws std::system_error when there is no room
    void GoBack();                           // to what was kept last

    // For who only looks: what lies in the folder now, by name.
    static std::map<std::string, Value> ReadAll(const std::string& folder, std::string_view beginning);

private:
    struct Document {
        Value tree, kept; // what was kept last: the JSON text of each key
        bool isPrepared = false;
        bool isUnsorted = false; // has changes that its own file lacks
    };
    struct Change;
    Document& Add(const std::string& name, const Value& tree);
    void Prepare(const std::string& name, Document& document);
    static void FindChanges(const std::string& name, Document& document, std::vector<Change>& changes);
    static void AddTo(std::string& list, const std::vector<Change>& changes);
    static void Remember(const std::vector<Change>& changes);
    void Write(const std::vector<Change>& changes);
    void Sort();

    const std::string m_folder;
    const Preparation m_prepare;
    std::map<std::string, Document> m_documents;
    std::map<std::string, Document*> m_touched; // since the last time
    std::string m_notes;                        // changes that wait for the next write
    bool m_isSound = true;                      // the file of changes is as it should be
};
