#pragma once

#include <cstdint>

#include "engine/values/TypeInfoFwd.h"

// What went wrong, in the numbers that the game server, the scripts and the purchases share.
enum class ERR_CODE : int32_t {
  SUCCESS = 0,
  NET_ERROR = 10000,
  DISK_OVERLOAD = 10096,
  APPLE_NOT_INIT = 10102,
  APPLE_PURCHASE_FAIL = 10104,
  SERVER_PURCHASE_FAIL = 10105,
  APPLE_PURCHASE_CANCEL = 10110,
  EXIST_UNFINISHED_PURCHASE = 20719,
};

void Describe(Engine::EnumDescription<ERR_CODE>& type);
