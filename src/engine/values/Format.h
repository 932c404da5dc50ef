#pragma once

#include <span>
#include <string>
#include <string_view>

#include "engine/values/Value.h"

namespace Engine {

// Fills a pattern with values: "{0}" the first one, "{1,8}" right-aligned in 8 columns (-8 left-aligned), "{0:format}"
// as FormatNumber writes it, "{{" and "}}" a brace. Throws FormatError for a broken pattern and a missing value.
std::string FormatValues(std::string_view pattern, std::span<const Value> values);

template <class... Values>
std::string Format(std::string_view pattern, const Values&... values) {
  const Value all[sizeof...(values) + 1] = {Value(values)...};
  return FormatValues(pattern, std::span(all, sizeof...(values)));
}

// Formats a number:
//   0 and #       places, with a point and a comma: "00", "0.0", "0.#", "#,##0.00". A # place drops a needless zero.
//   D2, F2, N2    at least so many digits; so many decimals; those with a comma between thousands
//   x4, X4        hexadecimal in small or capital letters, at least so many digits
// Halves are rounded away from zero on the number's default text, so 0.15 is 0.2 under "0.0".
// Other values ignore the format and give their plain text.
std::string FormatNumber(const Value& value, std::string_view form);

}  // namespace Engine
