/*
 * Marks the geometry of the graphic on the effect's node, if there is one.
 */
#include "engine/canvas/MeshEffect.h"

#include "engine/canvas/CanvasPart.h"
#include "engine/canvas/Graphic.h"

namespace Engine {

void MeshEffect::MarkGraphic() const {
  if (Graphic* graphic = HasNode() ? PartOf(GetNode(), &CanvasParts::graphic) : nullptr) graphic->MarkGeometry();
}

}  // namespace Engine
