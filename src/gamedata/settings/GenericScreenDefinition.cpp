#include "gamedata/settings/GenericScreenDefinition.h"
#include "engine/core/Describe.h"
#include "foundation/Assert.h"
#include "foundation/serialiser/DictWriter.h"

namespace ZT {

void GenericScreenDefinition::Write(DictWriter& writer, const Colors& shared)
{
    writer.Serialise("_ID", ID);
    writer.Serialise("_screen", m_screenName);
    writer.Serialise("_buckets", m_requiredDataBuckets);
    writer.Serialise("_mtb", m_missingTextureBehaviour);
    for (StringItem& text : m_strings) writer.Serialise(text.ID, text.m_val);
    for (const StringItem& reference : m_colorRefs) {
        const auto found = shared.find(reference.m_val);
        Assert::Throw(found != shared.end(), fmt::format("The screen {} names a colour {} that there isn't", ID, reference.m_val));
        engine::Color color = found->second;
        writer.Serialise(reference.ID, color);
    }
    for (ColorItem& color : m_colors) writer.Serialise(color.ID, color.m_color);
    writer.Serialise("_required", m_requiredVariables);
    writer.Serialise("_images", m_requiredImages);
}

const bool GenericScreenDefaultParam::g_described = engine::Describe<GenericScreenDefaultParam>("ZT.GenericScreenDefaultParam")
                                                        .Set<&GenericScreenDefaultParam::m_variable>("variable")
                                                        .Set<&GenericScreenDefaultParam::m_defaultValue>("value");

}
