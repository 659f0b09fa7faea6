#include "gamedata/settings/GenericScreenParams.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictWriter.h"

namespace ZT {

engine::Value GenericScreenParams::WriteGameData()
{
    DictWriter writer;
    GenericScreenDefinition::Colors shared;
    writer.Push("colors");
    for (ColorItem& color : m_colors) {
        writer.Serialise(color.ID, color.m_color);
        shared[color.ID] = color.m_color;
    }
    writer.Pop();
    writer.Push("screens");
    for (GenericScreenDefinition& screen : m_screens) {
        DictWriter payload;
        screen.Write(payload, shared);
        writer.Serialise(screen.ID, payload.ToJSON());
    }
    writer.Pop();
    return writer.GetHashtable();
}

void GenericScreenParams::ReadGameData(const engine::Value&) { Debug::LogError("ReadGameData for MailboxParams isnt supported", this); }

const bool GenericScreenParams::g_described = engine::Describe<GenericScreenParams>("ZT.GenericScreenParams");

}
