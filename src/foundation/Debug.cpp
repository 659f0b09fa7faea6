#include "foundation/Debug.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"

std::string Debug::ContextText(Context context)
{
    if (!context || context->HasEnded()) return "null";
    if (const auto* object = dynamic_cast<const engine::SceneObject*>(context)) return object->Name() + " (SceneObject)";
    if (const auto* component = dynamic_cast<const engine::Component*>(context))
        return fmt::format("{} ({})", component->Name(), component->GetType().Name());
    return "null";
}

static std::string WithContext(std::string_view message, Debug::Context context)
{
    return context ? fmt::format("{} [{}]", message, Debug::ContextText(context)) : std::string(message);
}

void Debug::LogError(std::string_view message, Context context) { engine::LogError("{}", WithContext(message, context)); }
void Debug::LogException(const std::exception& exception, Context context) { LogError(exception.what(), context); }
void Debug::WriteInfo(std::string_view message, Context context) { engine::LogInfo("{}", WithContext(message, context)); }
void Debug::WriteWarning(std::string_view message, Context context) { engine::LogWarning("{}", WithContext(message, context)); }
