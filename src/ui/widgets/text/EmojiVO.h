#pragma once

#include <memory>
#include <utility>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {
struct KitSymbol;
}

// An entry in the tables of the chat's emoji provider.
struct EmojiVO {
  explicit EmojiVO(std::shared_ptr<Engine::KitSymbol> symbol) : symbol(std::move(symbol)) {}

  std::shared_ptr<Engine::KitSymbol> symbol;

  static void Describe(Engine::TypeInfo<EmojiVO>& type);
};
