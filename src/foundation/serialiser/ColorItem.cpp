#include "foundation/serialiser/ColorItem.h"
#include "foundation/serialiser/DictSerialiser.h"

namespace ZT {

void ColorItem::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("id", ID);
    serialiser.Serialise("col", m_color);
}

}
