#pragma once

#include <cstdint>

// Whom SummonNewHero brings. The tables must have his row and his skills.
namespace SummonedHero {

constexpr int32_t kType = 3001;
constexpr int32_t kSkills[] = {300111, 300121};

}  // namespace SummonedHero
