/*
 * Reads and writes the table of dialogue scripts and tells whether a named one exists. Three lists
 * feed the written table, but reading fills just the first, which is also the one searched.
 */
#include "gamedata/missions/CutSceneParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

void CutSceneParams::ScriptLine::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("character", m_character);
    serialiser.Serialise("background", m_background);
    serialiser.Serialise("dialogue", m_dialogue);
    // The last three fields count as present only when they differ from their defaults, an empty
    // string or a delay of 0.
    serialiser.SerialiseIf(!m_characterVisual.empty(), "character_visual", m_characterVisual);
    serialiser.SerialiseIf(m_delay != 0, "delay", m_delay);
    serialiser.SerialiseIf(!m_altNextButton.empty(), "alt_next_button", m_altNextButton);
}

void CutSceneParams::Script::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("name", m_name);
    serialiser.Serialise("fullscreen", m_fullscreen);
    serialiser.Serialise("lines", m_lines);
}

void CutSceneParams::Serialise(ZT::DictSerialiser& serialiser)
{
    if (serialiser.IsReading()) {
        serialiser.Serialise("scripts", m_scripts);
        return;
    }
    // Joined in a copy, so that writing leaves m_scripts as it was; appending to the member would
    // add the same rows again at the next write. Lists of 2, 3 and 1 scripts are written as 6
    // rows, in that order.
    Rows<Script> all = m_scripts;
    all.insert(all.end(), m_campaignScripts.begin(), m_campaignScripts.end());
    all.insert(all.end(), m_questScripts.begin(), m_questScripts.end());
    serialiser.Serialise("scripts", all);
}

bool CutSceneParams::HasCutScene(const std::string& scriptName) const
{
    // The empty name is ruled out first, so a script without a name can never count as a match.
    // Campaign and quest scripts held in their own lists are not looked at.
    return !scriptName.empty() && FindRow(m_scripts, &Script::m_name, scriptName);
}

const bool CutSceneParams::g_described = engine::Describe<CutSceneParams>("CutSceneParams");
