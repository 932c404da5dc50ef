/*
 * Turns the elapsed part of a tween into its progress, and finds an ease by number or by name.
 * Each family has only its ease-in function; the other two forms are derived from it. A number
 * holds both: InSine + 3 * family + form, with form 0 for in, 1 for out and 2 for in-out. NumberOf
 * puts it together and At takes it apart, so the order of kFamilies has to match that of
 * Ease::Number.
 */
#include "engine/motion/Ease.h"

#include <array>
#include <cmath>
#include <numbers>
#include <set>
#include <string>

#include "engine/device/ContentMistakes.h"
#include "engine/values/Conversion.h"
#include "engine/values/Curve.h"
#include "engine/values/Text.h"

namespace Engine {
namespace {

double Power(double t, int exponent) {
  double result = t;
  while (--exponent > 0) result *= t;
  return result;
}

// Three jumps that get higher, each a parabola of the ball that comes to rest in the end.
double Bounce(double t) {
  constexpr double kSteepness = 7.5625;
  // Worked out backwards from the end and then subtracted from 1. For t = 0, left is 1 and the
  // first piece gives 7.5625 * (1 - 2.625 / 2.75)² + 0.984375 = 1, so the result is 0.
  const double left = 1 - t;
  double middle = 0, height = 0;
  if (left >= 2.5 / 2.75) {
    middle = 2.625 / 2.75, height = 0.984375;
  } else if (left >= 2 / 2.75) {
    middle = 2.25 / 2.75, height = 0.9375;
  } else if (left >= 1 / 2.75) {
    middle = 1.5 / 2.75, height = 0.75;
  }
  return 1 - (kSteepness * (left - middle) * (left - middle) + height);
}

struct Family {
  std::string_view name;
  double (*in)(double t);  // the ease-in function, from 0 to 1; ease-out and ease-in-out are derived from it
};

// Some of these miss 0 at the start, such as the exponential one with 2^-10; At therefore answers
// for both ends itself.
constexpr std::array<Family, 10> kFamilies = {{
    {"sine", [](double t) { return 1 - std::cos(t * std::numbers::pi / 2); }},
    {"quadratic", [](double t) { return t * t; }},
    {"cubic", [](double t) { return Power(t, 3); }},
    {"quartic", [](double t) { return Power(t, 4); }},
    {"quintic", [](double t) { return Power(t, 5); }},
    {"exponential", [](double t) { return std::exp2(10 * (t - 1)); }},
    {"circular", [](double t) { return 1 - std::sqrt(1 - t * t); }},
    {"elastic", [](double t) { return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075) * 2 * std::numbers::pi / 0.3); }},
    {"back", [](double t) { return t * t * (2.70158 * t - 1.70158); }},
    {"bounce", Bounce},
}};
constexpr int kForms = 3;
// 1 + 3 * 10 = 31, which is InOutBounce. A new family moves this limit along, but needs its three
// numbers in the enum.
constexpr int kLastNumber = Ease::Linear + kForms * static_cast<int>(kFamilies.size());

// Family names may be abbreviated, as in "Quad" and "Expo", but not so far that two would be ambiguous.
constexpr size_t kShortestWord = 4;

int32_t NumberOf(std::string_view name) {
  std::string word = ToLower(name);
  std::erase_if(word, [](char c) { return c == '_' || c == '-'; });
  if (word == "linear") return Ease::Linear;
  constexpr std::string_view kFormNames[kForms] = {"inout", "out", "in"};
  constexpr int kFormNumbers[kForms] = {2, 1, 0};
  for (int form = 0; form < kForms; ++form) {
    if (!word.starts_with(kFormNames[form])) continue;
    const std::string_view family = std::string_view(word).substr(kFormNames[form].size());
    for (size_t i = 0; i < kFamilies.size(); ++i) {
      if (family.size() >= kShortestWord && kFamilies[i].name.starts_with(family)) {
        // "out_quart" becomes "outquart", so the form is 1 and "quart" fits family 3: 2 + 3 * 3 +
        // 1 = 12, which is OutQuart.
        return Ease::InSine + static_cast<int32_t>(i) * kForms + kFormNumbers[form];
      }
    }
  }
  return Ease::Default;
}

}  // namespace

// Default is below Linear and so becomes OutQuad as well. The stored number thus stays from Linear
// to kLastNumber, and At can use it as an index unchecked.
Ease::Ease(int32_t number) : m_number(number < Linear || number > kLastNumber ? OutQuad : number) {}

Ease Ease::ByName(std::string_view name) {
  const int32_t number = NumberOf(name);
  if (number == Default) {
    static std::set<std::string, std::less<>> told;
    // The insertion succeeds only for a name not seen before, so a repeated mistake does not fill
    // the log.
    if (told.emplace(name).second) WarnOfMistake("Unknown ease \"" + std::string(name) + "\"");
  }
  return number;
}

double Ease::At(double part) const {
  // Comes before the limits, so a curve also decides what happens at the ends and outside 0 to 1.
  if (m_curve) return m_curve->At(static_cast<float>(part));
  if (part <= 0) return 0;
  if (part >= 1) return 1;
  if (m_number == Linear) return part;
  const auto in = kFamilies[(m_number - InSine) / kForms].in;
  switch ((m_number - InSine) % kForms) {
    case 0:
      return in(part);
    case 1:
      // Ease-in turned around: OutQuad at 0.25 gives 1 - 0.75² = 0.4375.
      return 1 - in(1 - part);
    default:
      // Half of the way eases in and half eases out: InOutQuad gives 0.5² / 2 = 0.125 at 0.25 and
      // 1 - 0.125 = 0.875 at 0.75.
      return part < 0.5 ? in(2 * part) / 2 : 1 - in(2 - 2 * part) / 2;
  }
}

Value Conversion<Ease>::To(const Ease& ease) {
  return ease.GetNumber();
}
Ease Conversion<Ease>::From(const Value& value) {
  if (value.Is<std::string>()) return Ease::ByName(value.Get<std::string>());
  if (value.Is<Record>()) return Ease(Conversion<std::shared_ptr<Curve>>::From(value));
  return Conversion<int32_t>::From(value);
}

}  // namespace Engine
