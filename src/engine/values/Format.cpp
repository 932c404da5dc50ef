/*
 * Fills patterns such as "{0,8:0.00}" with values. FormatValues copies the literal text and leaves
 * each placeholder to Placeholder, which formats its value through FormatNumber and pads it.
 * FormatNumber chooses between a letter format and a digit pattern; apart from hexadecimal, both
 * end in WithDigitPattern. That works on the digits of the number's text, not on a double, so
 * rounding follows the digits the text shows. Malformed patterns throw FormatError.
 */
#include "engine/values/Format.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <optional>

#include "engine/values/Characters.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"

namespace Engine {

namespace {

// The options of a format pattern such as "0.00".
struct DigitPattern {
  size_t leastWhole = 0;
  size_t leastDecimals = 0;
  size_t mostDecimals = 0;
  bool hasCommas = false;
};

// A number's default text taken apart: value = 0.digits × 10^point.
struct Decimal {
  bool isNegative = false;
  std::string digits;
  int point = 0;

  // "1.5E+20" gives digits "15" and point 21, the exponent plus the one digit before the dot.
  // "0.05" gives "005" and point 1: leading zeros remain.
  explicit Decimal(std::string_view text) {
    isNegative = text.starts_with('-');
    text.remove_prefix(isNegative);
    const size_t mark = text.find('E');
    if (mark != std::string_view::npos) point = std::atoi(std::string(text.substr(mark + 1)).c_str());
    text = text.substr(0, mark);
    const size_t dot = std::min(text.find('.'), text.size());
    point += static_cast<int>(dot);
    digits = text.substr(0, dot);
    if (dot < text.size()) digits += text.substr(dot + 1);
  }

  // Places outside the stored digits read as 0, so callers may ask beyond either end.
  char DigitAt(int index) const { return index >= 0 && index < static_cast<int>(digits.size()) ? digits[index] : '0'; }

  // Rounds to this many decimals.
  void Round(size_t decimals) {
    // Halves round away from zero. For 9.96 to one decimal, kept is 2 of "996": the 6 rounds up,
    // both nines become 0, and the inserted 1 moves point to 2, which makes 10.0.
    const int kept = point + static_cast<int>(decimals);
    if (kept >= static_cast<int>(digits.size())) return;
    const bool roundsUp = DigitAt(kept) >= '5';
    // kept is negative for a number far below the last decimal: -2 for 1E-05 to two decimals. No
    // digits are left then, and the number reads as zero.
    digits.resize(std::max(kept, 0));
    if (!roundsUp) return;
    int last = kept - 1;
    while (last >= 0 && digits[last] == '9') digits[last--] = '0';
    if (last >= 0) {
      ++digits[last];
    } else {
      digits.insert(0, "1");
      ++point;
    }
  }
};

std::string WithDigitPattern(std::string_view number, const DigitPattern& options) {
  Decimal decimal(number);
  decimal.Round(options.mostDecimals);

  std::string whole, decimals;
  for (int i = 0; i < decimal.point; ++i) whole += decimal.DigitAt(i);
  // Leading zeros go first, so that leastWhole alone decides how many are written: 0.5 becomes
  // ".5" with "#.##" and "00.5" with "00.##".
  whole.erase(0, std::min(whole.find_first_not_of('0'), whole.size()));
  if (whole.size() < options.leastWhole) whole.insert(0, options.leastWhole - whole.size(), '0');
  for (size_t i = 0; i < options.mostDecimals; ++i) decimals += decimal.DigitAt(decimal.point + static_cast<int>(i));
  while (decimals.size() > options.leastDecimals && decimals.back() == '0') decimals.pop_back();

  // A number that rounds to zero loses its minus: -0.001 with "0.00" is "0.00".
  const bool isZero = (whole + decimals).find_first_not_of('0') == std::string::npos;
  if (options.hasCommas) {
    // Runs from right to left, so that an inserted comma doesn't shift the places still to come:
    // 1234567 gets one at 4, then one at 1.
    for (int i = static_cast<int>(whole.size()) - 3; i > 0; i -= 3) whole.insert(i, ",");
  }
  return (decimal.isNegative && !isZero ? "-" : "") + whole + (decimals.empty() ? "" : ".") + decimals;
}

[[noreturn]] void ThrowUnknownForm(std::string_view form) {
  throw FormatError("\"" + std::string(form) + "\" is not a valid format for this number.");
}

// "#,##0.0#" gives leastWhole 1, leastDecimals 1, mostDecimals 2 and commas. Without a dot, `dot`
// is the size of the form and nothing counts as a decimal. A second dot, or a comma after the dot,
// throws.
DigitPattern ReadDigitPattern(std::string_view form) {
  DigitPattern options;
  const size_t dot = std::min(form.find('.'), form.size());
  for (size_t i = 0; i < form.size(); ++i) {
    const bool isDecimal = i > dot;
    if (form[i] == '0') {
      // Integer digits from the first 0 on, and decimals up to the last 0, are always written.
      (isDecimal ? options.leastDecimals : options.leastWhole) = isDecimal ? i - dot : options.leastWhole + 1;
    } else if (form[i] == '#') {
      if (!isDecimal && options.leastWhole > 0) ++options.leastWhole;
    } else if (form[i] == ',' && !isDecimal) {
      options.hasCommas = true;
    } else if (i != dot) {
      ThrowUnknownForm(form);
    }
    if (isDecimal) options.mostDecimals = i - dot;
  }
  return options;
}

constexpr size_t kMostDigits = 99;

// The value must convert to an integer, which WithLetter checks first. digits may be at most
// kMostDigits, so that the padded number and its terminator fit the buffer.
std::string Hexadecimal(const Value& value, const char* form, size_t digits) {
  // A negative number is shown in two's complement, in the width of its own type.
  const int64_t wide = *value.AsInt64();
  const uint64_t bits = value.Is<int64_t>() ? wide : static_cast<uint32_t>(wide);
  char buffer[kMostDigits + 1];
  std::snprintf(buffer, sizeof buffer, form, static_cast<int>(digits), static_cast<unsigned long long>(bits));
  return buffer;
}

bool IsLetter(char c) {
  return (c | 0x20) >= 'a' && (c | 0x20) <= 'z';
}

// A standard format: a letter and a number of digits.
std::string WithLetter(const Value& value, std::string_view form) {
  const std::string_view size = form.substr(1);
  size_t digits = 0;
  const auto [end, error] = std::from_chars(size.data(), size.data() + size.size(), digits);
  const bool hasSize = !size.empty();
  // The number must take up the whole rest of the form, so "F2x" throws. A letter alone also fails
  // here but is accepted through hasSize.
  const bool isGood = error == std::errc() && end == size.data() + size.size() && digits <= kMostDigits;
  if (hasSize && !isGood) ThrowUnknownForm(form);
  const std::optional<int64_t> integer = value.AsInt64();
  const size_t decimals = hasSize ? digits : 2;
  switch (form[0] | 0x20) {
    case 'd':
      // The minus doesn't count as a digit: "D5" writes -42 as "-00042". A value that is no
      // integer falls through to the throw.
      if (integer) return WithDigitPattern(ToText(*integer), {.leastWhole = std::max<size_t>(digits, 1)});
      break;
    case 'x':
      if (integer) return Hexadecimal(value, form[0] == 'X' ? "%0*llX" : "%0*llx", digits);
      break;
    case 'f':
      return WithDigitPattern(value.Text(), {1, decimals, decimals, false});
    case 'n':
      return WithDigitPattern(value.Text(), {1, decimals, decimals, true});
  }
  ThrowUnknownForm(form);
}

// One "{...}" placeholder of a pattern.
struct Placeholder {
  size_t index = 0;
  int align = 0;
  std::string_view form;

  explicit Placeholder(std::string_view inside) {
    // The colon is sought before the comma because the form may contain commas itself: "0,8:#,##0"
    // is index 0, width 8 and form "#,##0".
    const size_t colon = inside.find(':');
    if (colon != std::string_view::npos) form = inside.substr(colon + 1);
    inside = inside.substr(0, colon);
    const size_t comma = inside.find(',');
    const std::optional<int32_t> number = ReadInt32(inside.substr(0, comma));
    const std::optional<int32_t> width =
        comma == std::string_view::npos ? std::optional(0) : ReadInt32(inside.substr(comma + 1));
    constexpr int32_t kWidest = 1000;
    // Widened to 64 bits first, because the absolute value of the lowest int32_t doesn't fit into
    // 32.
    if (!number || *number < 0 || !width || std::abs(int64_t{*width}) > kWidest) {
      throw FormatError("A format pattern has an invalid placeholder: {" + std::string(inside) + "}");
    }
    index = *number;
    align = *width;
  }

  std::string Fill(std::span<const Value> values) const {
    if (index >= values.size())
      throw FormatError("A format pattern refers to a missing value: " + std::to_string(index));
    std::string text = FormatNumber(values[index], form);
    const int missing = std::abs(align) - UnitCount(text);
    // A positive align pads on the left, a negative one on the right. Text that is already wide
    // enough is not cut.
    if (missing > 0) text.insert(align > 0 ? 0 : text.size(), missing, ' ');
    return text;
  }
};

}  // namespace

std::string FormatNumber(const Value& value, std::string_view form) {
  const std::optional<double> number = value.AsDouble();
  const bool isNumber = number || value.Is<int64_t>();  // one too long for a double
  // Infinity and NaN minus themselves give NaN, which doesn't equal 0. They have no digits to
  // arrange, so they are written as their plain text, whatever the form.
  const bool isFinite = !number || *number - *number == 0;
  if (form.empty() || !isNumber || !isFinite) return value.Text();
  return IsLetter(form[0]) ? WithLetter(value, form) : WithDigitPattern(value.Text(), ReadDigitPattern(form));
}

std::string FormatValues(std::string_view pattern, std::span<const Value> values) {
  std::string text;
  while (true) {
    const size_t brace = pattern.find_first_of("{}");
    text += pattern.substr(0, brace);
    if (brace == std::string_view::npos) return text;
    pattern.remove_prefix(brace);
    // A doubled brace stands for a single one. This comes before the search for a placeholder,
    // which would otherwise take "{{" as its beginning.
    if (pattern.size() > 1 && pattern[1] == pattern[0]) {
      text += pattern[0];
      pattern.remove_prefix(2);
      continue;
    }
    const size_t end = pattern.find('}');
    // end is 0 when the brace found is a lone "}".
    if (end == 0 || end == std::string_view::npos) throw FormatError("A format pattern has an unmatched brace.");
    text += Placeholder(pattern.substr(1, end - 1)).Fill(values);
    pattern.remove_prefix(end + 1);
  }
}

}  // namespace Engine
