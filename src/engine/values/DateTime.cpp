/*
 * Keeps a point in time as one count of ticks and derives calendar fields, Unix times and texts
 * from it. The factories here end in FromTicks, which clamps the count to the calendar, and the
 * getters divide that count again. Text and Read walk the same pattern tokens, cut off by
 * TakePart: Write turns each into characters, while Fields collects what each one reads and checks
 * the whole only at the end.
 */
#include "engine/values/DateTime.h"

#include <algorithm>
#include <charconv>
#include <chrono>

#include "engine/device/Clock.h"

namespace Engine {

namespace {

constexpr int64_t kTicksPerDay = 86400 * DateTime::kTicksPerSecond;
constexpr int64_t kLastTick = 3652059 * kTicksPerDay - 1;
constexpr int64_t kDaysOf1970 = DateTime::kTicksOf1970 / kTicksPerDay;

constexpr std::string_view kMonths[] = {"January", "February", "March",     "April",   "May",      "June",
                                        "July",    "August",   "September", "October", "November", "December"};

std::chrono::year_month_day DateOf(const DateTime& time) {
  // Ticks are not negative, so the division rounds down to the start of the day; the subtraction
  // then moves the origin to 1970, where sys_days counts from.
  return std::chrono::sys_days(std::chrono::days(time.Ticks() / kTicksPerDay - kDaysOf1970));
}

DateTime FromUnix(int64_t count, int64_t perSecond) {
  const int64_t factor = DateTime::kTicksPerSecond / perSecond;
  // Clamped to the calendar's range first, so that the product cannot overflow.
  const int64_t least = -DateTime::kTicksOf1970 / factor, most = (kLastTick - DateTime::kTicksOf1970) / factor;
  // A count beyond the range ends at the first or last whole unit inside it instead of failing.
  return DateTime::FromTicks(std::clamp(count, least, most) * factor + DateTime::kTicksOf1970);
}

// The pattern's next token: a run of one format letter, or one literal character.
std::string_view TakePart(std::string_view& pattern) {
  // The pattern must not be empty. "yyyy-MM" comes apart as "yyyy", "-" and "MM" in three calls,
  // each of which shortens the caller's view.
  size_t length = 1;
  if (std::string_view("yMdHhmsft").find(pattern[0]) != std::string_view::npos) {
    // A run that reaches the end of the pattern gives npos, which the size caps.
    length = std::min(pattern.find_first_not_of(pattern[0]), pattern.size());
  }
  const std::string_view part = pattern.substr(0, length);
  pattern.remove_prefix(length);
  return part;
}

std::string Padded(int64_t number, size_t digits) {
  const std::string text = std::to_string(number);
  // Only widens: 7 with two digits becomes "07", but 2024 with three stays "2024".
  return text.size() < digits ? std::string(digits - text.size(), '0') + text : text;
}

int TwelveHours(int hour) {
  // Midnight and noon both read 12, and 13 becomes 1.
  return hour % 12 == 0 ? 12 : hour % 12;
}

std::string Write(const DateTime& time, std::string_view part) {
  switch (part[0]) {
    case 'y':
      return Padded(part.size() == 2 ? time.Year() % 100 : time.Year(), part.size());
    case 'M':
      if (part.size() < 3) return Padded(time.Month(), part.size());
      // Three letters give the short name, as "Jan", and four or more the full one.
      return std::string(kMonths[time.Month() - 1].substr(0, part.size() == 3 ? 3 : std::string_view::npos));
    case 'd':
      return Padded(time.Day(), part.size());
    case 'H':
      return Padded(time.Hour(), part.size());
    case 'h':
      return Padded(TwelveHours(time.Hour()), part.size());
    case 'm':
      return Padded(time.Minute(), part.size());
    case 's':
      return Padded(time.Second(), part.size());
    case 'f':
      // The fraction is padded to seven digits before it is cut, so leading zeros survive and
      // nothing is rounded: 0123456 ticks with "fff" give "012".
      return Padded(time.Ticks() % DateTime::kTicksPerSecond, 7).substr(0, part.size());
    case 't':
      return std::string(time.Hour() < 12 ? "AM" : "PM").substr(0, part.size());
  }
  // A literal character stands for itself.
  return std::string(part);
}

// What has been read of a date so far.
struct Fields {
  // Fields that the pattern doesn't mention keep these values, so a time alone falls on the first
  // day of year 1.
  int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0;
  int64_t ticks = 0;
  bool isAfternoon = false, hasTwelveHours = false;

  // Consumes what this pattern token stands for from the front of the text.
  bool Read(std::string_view& text, std::string_view part) {
    // Has to come before the numbers, because NumberOf knows 'M' as well.
    if (part[0] == 'M' && part.size() > 2) return ReadMonth(text, part);
    int* const number = NumberOf(part[0]);
    if (part[0] == 't') {
      isAfternoon = text.starts_with('P');
      // Text that doesn't start with P must be "AM", or reading fails.
      return Take(text, isAfternoon ? "PM" : "AM");
    }
    if (part[0] == 'f') {
      int fraction = 0;
      if (!ReadNumber(text, part.size(), part.size(), fraction)) return false;
      ticks = fraction;
      // Scales the digits to ticks: "fff" reads 123 and makes 1230000 of it.
      for (size_t i = part.size(); i < 7; ++i) ticks *= 10;
      return true;
    }
    if (!number) return Take(text, part);
    hasTwelveHours |= part[0] == 'h';
    // A single letter takes one or two digits, so "d" reads both 7 and 17; a longer run takes
    // exactly its own length, so "yyyyMMdd" can split "20240131" without separators.
    return ReadNumber(text, part.size(), std::max<size_t>(part.size(), 2), *number);
  }

  std::optional<DateTime> Result() const {
    if (hasTwelveHours && (hour < 1 || hour > 12)) return std::nullopt;
    // 12 AM becomes 0, 12 PM stays 12 and 3 PM becomes 15. This waits until all tokens are read
    // because the AM or PM may stand before or after the hour.
    const int hours = hasTwelveHours ? hour % 12 + (isAfternoon ? 12 : 0) : hour;
    const std::optional<DateTime> whole = DateTime::From(year, month, day, hours, minute, second);
    // The fraction is added last, since From only knows whole seconds and refuses impossible
    // dates.
    return whole ? std::optional(DateTime::FromTicks(whole->Ticks() + ticks)) : std::nullopt;
  }

 private:
  int* NumberOf(char letter) {
    switch (letter) {
      case 'y':
        return &year;
      case 'M':
        return &month;
      case 'd':
        return &day;
      case 'H':
      case 'h':
        return &hour;
      case 'm':
        return &minute;
      case 's':
        return &second;
    }
    return nullptr;
  }

  static bool Take(std::string_view& text, std::string_view word) {
    if (!text.starts_with(word)) return false;
    text.remove_prefix(word.size());
    return true;
  }

  bool ReadMonth(std::string_view& text, std::string_view part) {
    // The field itself is the counter, so it holds the right month when a name matches. The
    // comparison is case-sensitive.
    for (month = 1; month <= 12; ++month) {
      if (Take(text, kMonths[month - 1].substr(0, part.size() == 3 ? 3 : std::string_view::npos))) return true;
    }
    return false;
  }

  static bool ReadNumber(std::string_view& text, size_t least, size_t most, int& number) {
    const size_t digits = std::min({text.find_first_not_of("0123456789"), text.size(), most});
    // At most nine digits, so that the number fits an int.
    if (digits < least || digits > 9) return false;
    std::from_chars(text.data(), text.data() + digits, number);
    text.remove_prefix(digits);
    return true;
  }
};

}  // namespace

DateTime DateTime::FromTicks(int64_t ticks) {
  DateTime time;
  // The getters and DateOf rely on this range: their divisions round down only because the count
  // is never negative here.
  time.m_ticks = std::clamp<int64_t>(ticks, 0, kLastTick);
  return time;
}

DateTime DateTime::FromUnixSeconds(int64_t seconds) {
  return FromUnix(seconds, 1);
}
DateTime DateTime::FromUnixMilliseconds(int64_t milliseconds) {
  return FromUnix(milliseconds, 1000);
}

std::optional<DateTime> DateTime::From(int year, int month, int day, int hour, int minute, int second) {
  const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)};
  const auto isBelow = [](int value, int end) { return value >= 0 && value < end; };
  // ok() refuses days that the month doesn't have, such as 30 February, and knows leap years.
  if (year < 1 || year > 9999 || month < 1 || day < 1 || !date.ok()) return std::nullopt;
  if (!isBelow(hour, 24) || !isBelow(minute, 60) || !isBelow(second, 60)) return std::nullopt;
  const int64_t days = std::chrono::sys_days(date).time_since_epoch().count();
  // Days are negative before 1970, which the sum carries through. 2 January 1970, 01:00 gives (1 *
  // 24 + 1) * 3600 = 90000 seconds.
  return FromUnixSeconds(((days * 24 + hour) * 60 + minute) * 60 + second);
}

DateTime DateTime::UtcNow() {
  return FromUnixMilliseconds(Clock::UtcMilliseconds());
}
DateTime DateTime::LocalNow() {
  const int64_t now = Clock::UtcMilliseconds();
  // The offset is shifted into the ticks themselves, so the getters show local time, but
  // UnixSeconds of the result is off by that offset.
  return FromUnixMilliseconds(now + 1000 * Clock::UtcOffsetSeconds(now / 1000));
}

int64_t DateTime::UnixSeconds() const {
  // Dividing before subtracting rounds down on both sides of 1970: half a second before it gives
  // -1, where dividing the difference would give 0.
  return m_ticks / kTicksPerSecond - kTicksOf1970 / kTicksPerSecond;
}
int64_t DateTime::UnixMilliseconds() const {
  constexpr int64_t kTicksPerMillisecond = kTicksPerSecond / 1000;
  return m_ticks / kTicksPerMillisecond - kTicksOf1970 / kTicksPerMillisecond;
}

int DateTime::Year() const {
  return static_cast<int>(DateOf(*this).year());
}
int DateTime::Month() const {
  return static_cast<int>(static_cast<unsigned>(DateOf(*this).month()));
}
int DateTime::Day() const {
  return static_cast<int>(static_cast<unsigned>(DateOf(*this).day()));
}
int DateTime::Hour() const {
  return static_cast<int>(m_ticks / (3600 * kTicksPerSecond) % 24);
}
int DateTime::Minute() const {
  return static_cast<int>(m_ticks / (60 * kTicksPerSecond) % 60);
}
int DateTime::Second() const {
  return static_cast<int>(m_ticks / kTicksPerSecond % 60);
}
int DateTime::DayOfWeek() const {
  // Gives 0 for Sunday to 6 for Saturday: day 0 yields 1, Monday.
  return static_cast<int>((m_ticks / kTicksPerDay + 1) % 7);  // the first day was a Monday
}

std::string DateTime::Text(std::string_view pattern) const {
  std::string text;
  while (!pattern.empty()) text += Write(*this, TakePart(pattern));
  return text;
}

std::optional<DateTime> DateTime::Read(std::string_view text, std::string_view pattern) {
  Fields fields;
  while (!pattern.empty()) {
    // Each token removes its characters from the front of `text`, so the tokens must match in
    // order.
    if (!fields.Read(text, TakePart(pattern))) return std::nullopt;
  }
  // Text left over after the pattern makes the whole reading fail.
  return text.empty() ? fields.Result() : std::nullopt;
}

}  // namespace Engine
