#pragma once

#include <cstdint>

// The kinds of buffs by name: EnumBSMBuffType::Watermark is 38. They are plain numbers because effects, buffs and
// factor tables carry them as such.
struct EnumBSMBuffType {
  enum Id : int32_t {
#define BUFF(id, name, class_name) name = id,
#include "cardbattle/buffs/core/BuffTypes.inc"
#undef BUFF
  };
};
