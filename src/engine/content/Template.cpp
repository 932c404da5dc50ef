/*
 * Gives access to the template's node tree and destroys that tree together with the template.
 */
#include "engine/content/Template.h"

#include "engine/scene/Scene.h"
#include "engine/values/Error.h"

namespace Engine {

Node& Template::Root() const {
  if (!m_root) throw NullReference("The nodes of the template \"" + Name() + "\" were destroyed");
  return *m_root;
}

void Template::AtDestruction() {
  DestroyNow(m_root);
}

}  // namespace Engine
