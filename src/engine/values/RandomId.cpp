/*
 * Fills a pattern with random hex digits, keeping its dashes and its 4; the y becomes 8, 9, a or
 * b.
 */
#include "engine/values/RandomId.h"

#include <cstdint>
#include <random>
#include <string_view>

std::string Engine::MakeRandomId() {
  std::random_device random;
  std::string id;
  for (const char place : std::string_view("xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx")) {
    const uint32_t digit = random() & 15;
    if (place == 'x') {
      id += "0123456789abcdef"[digit];
    } else {
      id += place == 'y' ? "89ab"[digit & 3] : place;
    }
  }
  return id;
}
