#include "gamedata/settings/GenericScreenData.h"
#include "foundation/Assert.h"
#include "foundation/serialiser/DictReader.h"
#include "gamedata/TableHooks.h"

namespace ZT {

GenericScreenData GenericScreenData::Read(const engine::Value& data)
{
    DictReader reader(data);
    GenericScreenData screen;
    screen.Read(reader);
    return screen;
}

void GenericScreenData::Read(DictReader& reader)
{
    reader.Serialise("_screen", m_screenName);
    reader.Serialise("_images", m_requiredImages);
    reader.Serialise("_buckets", m_buckets);
    reader.Serialise("_mtb", m_missingTextureBehaviour);
    m_variables = reader.GetHashtable();
}

void GenericScreenData::PreLoadImages() const
{
    for (const std::string& image : m_requiredImages) {
        Assert::TestFormat(!image.empty(), "Null image name in {}", m_screenName);
        if (!image.empty()) TableHooks::Current().m_loadTexture(image);
    }
}

bool GenericScreenData::HasRequiredImages() const
{
    return std::ranges::all_of(m_requiredImages,
                               [](const std::string& image) { return image.empty() || TableHooks::Current().m_isTextureLoaded(image); });
}

bool GenericScreenData::AssertImagesReady() const
{
    for (const std::string& image : m_requiredImages)
        Assert::TestFormat(!image.empty() && TableHooks::Current().m_isTextureLoaded(image), "Mail image not loaded {} {}", m_screenName,
                           image);
    return true;
}

}
