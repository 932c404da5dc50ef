#include "engine/content/Template.h"

#include "engine/scene/Scene.h"

namespace Engine {

void Template::AtDestruction() {
  DestroyNow(m_root);
}

}  // namespace Engine
