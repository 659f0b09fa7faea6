#include "foundation/ColorItem.h"
#include "foundation/DictSerialiser.h"

namespace ZT {

void ColorItem::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("id", ID);
    serialiser.Serialise("col", m_color);
}

}
