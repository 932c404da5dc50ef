#pragma once

#include <string>
#include <string_view>

#include "engine/values/Conversion.h"

// Described records as JSON text, for what goes to scripts, servers and files.
//
// One key for each stored field, in declared order, without white space; 64-bit numbers are exact, and a whole float
// has its ".0", so that scripts read a float back. Reading skips keys that no field has; a missing key leaves the
// field as its constructor made it, and null clears it. References to engine objects are written as null.
//
// A record with the described methods OnBeforeSerialize and OnAfterDeserialize has them called before it is written and
// after it was read.
namespace Engine {

std::string WriteJson(const Type& type, const void* place);
// Throws FormatError with the field and the position when the text is not JSON, doesn't match the record or is nested
// too deeply. What was read before stays.
void ReadJson(std::string_view text, const Type& type, void* place);

template <class T>
std::string ToJson(const T& record) {
  return WriteJson(TypeOf<T>(), &record);
}
template <class T>
T FromJson(std::string_view text) {
  T record{};
  ReadJson(text, TypeOf<T>(), &record);
  return record;
}

}  // namespace Engine
