#pragma once
// The table of dialogues before and after missions and quests.
#include "gamedata/GameTable.h"
#include "gamedata/Rows.h"

class CutSceneParams : public GameTable<CutSceneParams> {
public:
    struct ScriptLine {
        std::string m_character;
        std::string m_background; // may be empty
        std::string m_dialogue;   // text key
        std::string m_characterVisual;
        float m_delay = 0; // seconds
        std::string m_altNextButton;

        const std::string& CharacterVisual() const { return m_characterVisual.empty() ? m_character : m_characterVisual; }
        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct Script {
        std::string m_name;
        bool m_fullscreen = true;
        std::vector<ScriptLine> m_lines;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    Rows<Script> m_scripts;
    Rows<Script> m_campaignScripts, m_questScripts; // tools write them behind the others

    // "<mission>_intro" and "<mission>_outro" in lower case, "campaign_<number>_post", "quest_<definition>_<stage>"
    bool HasCutScene(const std::string& scriptName) const;

    std::string_view GetGameDataId() const override { return "cutscene"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};
