/*
 * Reports a second singleton through a check that always fails, naming its type.
 */
#include "foundation/scene/SceneSingleton.h"
#include "engine/core/Type.h"
#include "foundation/Assert.h"

namespace ZT {

void ReportSecondSingleton(const engine::Component& second)
{
    Assert::TestFormat(false, &second.Owner(), "Singleton created twice - {0}", second.GetType().Name());
}

}
