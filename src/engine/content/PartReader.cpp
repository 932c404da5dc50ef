/*
 * Creates the object for an element by looking up its name in the class registry; unknown,
 * uncreatable or unsuitable classes are logged and give null.
 */
#include "engine/content/PartReader.h"

namespace Engine {

Object* PartReader::Make(pugi::xml_node element, const ClassInfo& base) const {
  const ClassInfo* info = ClassRegistry::Instance().Find(element.name());
  if (info && info->create && info->Is(base)) return info->asObject(info->create());
  Complain(element, "there is no " + std::string(base.Name()) + " \"" + element.name() + "\"");
  return nullptr;
}

}  // namespace Engine
