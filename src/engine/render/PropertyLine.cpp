/*
 * Turns one line into one value of a PropertyValues, with the first word choosing the setter. For
 * a kind that it doesn't know it returns false and changes nothing, so the caller can interpret
 * the line itself.
 */
#include "engine/render/PropertyLine.h"

#include "engine/content/AssetKinds.h"
#include "engine/content/Description.h"
#include "engine/render/PropertyValues.h"
#include "engine/render/Texture.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"

namespace Engine {

bool ReadProperty(const DescriptionLine& line, const AssetFile& file, PropertyValues& values) {
  const std::string_view kind = line.Word(0), name = line.Word(1);
  if (kind == "float") {
    values.SetFloat(name, line.Number(2));
  } else if (kind == "int") {
    values.SetInt(name, ToInteger(line.Number(2)));
  } else if (kind == "colour" || kind == "vector") {
    values.SetVector(name, {line.Number(2), line.Number(3), line.Number(4), line.Number(5)});
  } else if (kind == "texture") {
    values.SetTexture(name, nullptr);  // the property exists, whatever becomes of its texture
    const std::string_view path = line.Word(2);
    // An empty path leaves the property set but null, and the line still counts as read.
    if (path.empty()) return true;
    auto* texture = static_cast<Texture*>(file.find(path, ClassOf<Texture>()));
    if (!texture) throw FormatError("there is no texture \"" + std::string(path) + "\"");
    values.SetTexture(name, texture);
  } else {
    return false;
  }
  return true;
}

}  // namespace Engine
