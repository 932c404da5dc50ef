#pragma once

#include <string_view>

#include "engine/values/Type.h"

// What the writer and the reader of records agree on.
namespace Engine::RecordFormat {

constexpr size_t kLongest = size_t{256} * 1024 * 1024;  // bytes of a text

// The component names of a vector or colour; empty for other kinds.
constexpr std::string_view PartsOf(Type::Kind kind) {
  switch (kind) {
    case Type::Kind::Vector2:
      return "xy";
    case Type::Kind::Vector3:
      return "xyz";
    case Type::Kind::Vector4:
    case Type::Kind::Quaternion:
      return "xyzw";
    case Type::Kind::Colour:
      return "rgba";
    default:
      return {};
  }
}

// Calls the record's method of that name when its class describes one.
void Tell(const ClassInfo& info, void* record, std::string_view method);

}  // namespace Engine::RecordFormat
