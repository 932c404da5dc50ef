/*
 * Holds the one shared set of scene settings, which starts with the defaults of its struct.
 */
#include "engine/render/SceneSettings.h"

namespace Engine {

SceneSettings SceneSettings::current;

}  // namespace Engine
