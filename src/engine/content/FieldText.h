#pragma once

#include <string>
#include <string_view>

#include "engine/values/Type.h"

// Values of described fields as short texts: "true", "2.5", "Centre", "0 10 0", "#FF7F00FF".
namespace Engine {

struct FieldInfo;

// Numbers, bools, texts, members of enumerations, vectors and colours.
bool HasTextForm(const Type& type);
std::string WriteText(const Type& type, const void* place);
// Throws FormatError when the text is not a value of this type.
void ReadText(const Type& type, void* place, std::string_view text);

// The name of a stored field in templates. Where setting a property does more than store its value, a class describes
// both "target", the property, and "storedTarget", the field; templates call it "target", as scripts do.
std::string NameInTemplates(const FieldInfo& field);

}  // namespace Engine
