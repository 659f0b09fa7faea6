#include "foundation/SceneSingleton.h"
#include "engine/core/World.h"
#include <fmt/format.h>

namespace ZT {

void ReportSecondSingleton(const engine::Component& second)
{
    const std::string message = fmt::format("Singleton created twice - {}", second.GetType().Name());
    engine::World::Current().Report(second.Name(), std::make_exception_ptr(std::logic_error(message)));
}

}
