#include "core/json/Parser.h"

#include <array>
#include <charconv>
#include <limits>
#include <vector>

#include "engine/values/Characters.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Numbers.h"

namespace TinyJSON {

double Parser::POW10(int exponent) {
  // Small values come from multiplying with 1/10^n, as the servers and other clients do: 0.3 is the double just above
  // the nearest.
  static const std::array<double, 309> powers = [] {
    std::array<double, 309> numbers;
    for (size_t power = 0; power < numbers.size(); ++power) {
      numbers[power] = Engine::ReadDouble("1e" + std::to_string(power)).value();
    }
    return numbers;
  }();
  if (exponent < -308) return 0;
  if (exponent > 308) return std::numeric_limits<double>::infinity();
  return exponent >= 0 ? powers[exponent] : 1 / powers[-exponent];
}

namespace {

bool IsDigit(char character) {
  return character >= '0' && character <= '9';
}
bool IsWhite(char character) {
  return character == ' ' || character == '\n' || character == '\r' || character == '\t';
}
bool IsControl(char character) {
  return static_cast<uint8_t>(character) < 0x20;
}

// One pass over the text, with the open lists and tables on a stack of its own.
class TextReader {
 public:
  // The text ends at its first NUL; reading just past its last character always gives a NUL.
  explicit TextReader(std::string_view text) : m_text(text.substr(0, text.find('\0'))) {}

  size_t Position() const { return m_at; }

  std::optional<Node> Read() {
    while (SkipBlanks()) {
      if (m_at == m_text.size()) {
        while (!m_open.empty()) Close();
        return std::move(m_root);
      }
      if (!ReadWord(m_text[m_at])) return std::nullopt;
    }
    return std::nullopt;
  }

 private:
  // What may come next in the innermost open list or table.
  enum class Next : uint8_t { KeyOrEnd, Key, Colon, Member, CommaOrEnd, ItemOrEnd, Item, ItemCommaOrEnd };
  struct Open {
    NodeList* list;
    NodeTable* table;
    size_t firstItem;
    Next next;
  };

  char Peek(size_t ahead = 0) const { return m_at + ahead < m_text.size() ? m_text[m_at + ahead] : '\0'; }

  // Skips white space and block comments. False for a malformed comment.
  bool SkipBlanks() {
    for (;;) {
      while (IsWhite(Peek())) ++m_at;
      if (Peek() != '/') return true;
      if (Peek(1) != '*') return false;
      const size_t end = m_text.find("*/", m_at + 2);
      if (end == std::string_view::npos) return false;
      for (const char character : m_text.substr(m_at, end - m_at)) {
        if (IsControl(character) && !IsWhite(character)) return false;
      }
      m_at = end + 2;
    }
  }

  bool ReadWord(char first) {
    switch (first) {
      case '{':
      case '[':
        return ReadOpening(first == '{');
      case '}':
      case ']':
        return ReadClosing(first == '}');
      case ',':
      case ':':
        return ReadSeparator(first == ':');
      case '"':
        return ReadText();
      case 't':
        return ReadKeyword("true", Node::NewBool(true));
      case 'f':
        return ReadKeyword("false", Node::NewBool(false));
      case 'n':
        return ReadKeyword("null", Node::NewNull());
      default:
        return (first == '-' || IsDigit(first)) && ReadNumber();
    }
  }

  bool ReadOpening(bool isTable) {
    if (m_open.size() == kMaximumDepth) return false;
    Node node = isTable ? Node::NewTable() : Node::NewArray();
    NodeList* list = isTable ? nullptr : &node.AsArray();
    NodeTable* table = isTable ? &node.AsTable() : nullptr;
    if (!Attach(std::move(node))) return false;
    m_open.push_back({list, table, m_items.size(), isTable ? Next::KeyOrEnd : Next::ItemOrEnd});
    ++m_at;
    return true;
  }

  bool ReadClosing(bool isTable) {
    ++m_at;
    if (m_open.empty()) return true;
    const Next next = m_open.back().next;
    Close();
    return isTable ? next == Next::KeyOrEnd || next == Next::CommaOrEnd
                   : next == Next::ItemOrEnd || next == Next::ItemCommaOrEnd;
  }

  void Close() {
    const Open& open = m_open.back();
    if (open.list) {
      const auto first = m_items.begin() + open.firstItem;
      open.list->assign(std::move_iterator(first), std::move_iterator(m_items.end()));
      m_items.erase(first, m_items.end());
    }
    m_open.pop_back();
  }

  bool ReadSeparator(bool isColon) {
    ++m_at;
    if (m_open.empty()) return true;
    Next& next = m_open.back().next;
    if (isColon && next == Next::Colon) {
      next = Next::Member;
    } else if (!isColon && next == Next::CommaOrEnd) {
      next = Next::Key;
    } else if (!isColon && next == Next::ItemCommaOrEnd) {
      next = Next::Item;
    } else {
      return false;
    }
    return true;
  }

  bool Attach(Node value) {
    if (m_open.empty()) {
      if (m_root) return false;
      m_root = std::move(value);
      return true;
    }
    Open& open = m_open.back();
    if (open.next == Next::Member) {
      (*open.table)[m_key] = std::move(value);
      open.next = Next::CommaOrEnd;
    } else if (open.next == Next::ItemOrEnd || open.next == Next::Item) {
      m_items.push_back(std::move(value));
      open.next = Next::ItemCommaOrEnd;
    } else {
      return false;
    }
    return true;
  }

  // After a number or keyword only these may follow.
  bool IsAtWordEnd() const {
    const char next = Peek();
    return next == '\0' || IsWhite(next) || next == ',' || next == '}' || next == ']' || next == '/';
  }

  bool ReadKeyword(std::string_view word, Node value) {
    if (m_text.substr(m_at, word.size()) != word) return false;
    m_at += word.size();
    return IsAtWordEnd() && Attach(std::move(value));
  }

  size_t SkipDigits();
  bool ReadNumber();
  bool ReadExponent(int& exponent);
  static Node WholeNumber(std::string_view digits, bool isNegative);
  static Node FloatNumber(std::string_view digits, bool isNegative, int exponent);
  bool ReadText();
  bool Decode(std::string& text);
  bool ReadEscape(std::string& text);
  bool ReadHex(char32_t& unit);

  std::string_view m_text;
  size_t m_at = 0;
  std::optional<Node> m_root;
  std::vector<Open> m_open;
  NodeList m_items;        // the items of all open lists; each list takes its own when it closes
  std::string_view m_key;  // the last key read: a view into the text or into the buffer below
  std::string m_decodedKey;
};

size_t TextReader::SkipDigits() {
  const size_t first = m_at;
  while (IsDigit(Peek())) ++m_at;
  return m_at - first;
}

bool TextReader::ReadNumber() {
  const bool isNegative = Peek() == '-';
  if (isNegative) ++m_at;
  const size_t begin = m_at;
  const bool isZero = Peek() == '0';
  const size_t digits = SkipDigits();
  if (digits == 0 || (isZero && digits > 1)) return false;
  const bool hasPoint = Peek() == '.';
  size_t fraction = 0;
  if (hasPoint) {
    ++m_at;
    fraction = SkipDigits();
    if (fraction == 0) return false;
  }
  const std::string_view mantissa = m_text.substr(begin, m_at - begin);
  // A lone zero takes no exponent: 0e5 is refused, 0.0e5 is not.
  const bool hasExponent = (Peek() == 'e' || Peek() == 'E') && (!isZero || hasPoint);
  int exponent = 0;
  if (hasExponent && !ReadExponent(exponent)) return false;
  if (!IsAtWordEnd()) return false;
  if (!hasPoint && !hasExponent) return Attach(WholeNumber(mantissa, isNegative));
  return Attach(FloatNumber(mantissa, isNegative, exponent - static_cast<int>(fraction)));
}

bool TextReader::ReadExponent(int& exponent) {
  constexpr int kFarBeyondAllNumbers = 100'000'000;
  ++m_at;
  const bool isNegative = Peek() == '-';
  if (isNegative || Peek() == '+') ++m_at;
  if (!IsDigit(Peek())) return false;
  for (; IsDigit(Peek()); ++m_at) exponent = std::min(exponent * 10 + (Peek() - '0'), kFarBeyondAllNumbers);
  if (isNegative) exponent = -exponent;
  return true;
}

// The smallest kind that holds it, where -2147483648 already counts as long. Too large numbers saturate.
Node TextReader::WholeNumber(std::string_view digits, bool isNegative) {
  int64_t number = 0;
  for (const char digit : digits) {
    if (__builtin_mul_overflow(number, 10, &number) || __builtin_add_overflow(number, digit - '0', &number)) {
      number = INT64_MAX;
      break;
    }
  }
  if (isNegative) return number <= INT32_MAX ? Node::NewInt(static_cast<int32_t>(-number)) : Node::NewLong(-number);
  return number <= UINT32_MAX ? Node::NewUInt(static_cast<uint32_t>(number)) : Node::NewLong(number);
}

Node TextReader::FloatNumber(std::string_view digits, bool isNegative, int exponent) {
  double number = 0;
  for (const char digit : digits) {
    if (digit != '.') number = number * 10 + (digit - '0');
  }
  // 0 times an infinite power would be NaN.
  if (number != 0) number *= Parser::POW10(exponent);
  return Node::NewNumber(isNegative ? 0 - number : number);
}

bool TextReader::ReadText() {
  const size_t begin = ++m_at;
  uint8_t seen = 0;
  while (m_at < m_text.size() && m_text[m_at] != '"' && m_text[m_at] != '\\') {
    if (IsControl(m_text[m_at])) return false;
    seen |= static_cast<uint8_t>(m_text[m_at++]);
  }
  std::string_view text = m_text.substr(begin, m_at - begin);
  std::string decoded;
  if (seen >= 0x80 || Peek() == '\\') {
    m_at = begin;
    if (!Decode(decoded)) return false;
    text = decoded;
  }
  if (Peek() != '"') return false;
  ++m_at;
  if (m_open.empty() || (m_open.back().next != Next::KeyOrEnd && m_open.back().next != Next::Key)) {
    return Attach(Node::NewString(std::string(text)));
  }
  m_open.back().next = Next::Colon;
  m_decodedKey = std::move(decoded);
  m_key = m_decodedKey.empty() ? text : m_decodedKey;
  return true;
}

// Up to the closing quotation mark.
bool TextReader::Decode(std::string& text) {
  while (Peek() != '"') {
    if (IsControl(Peek())) return false;
    if (Peek() == '\\') {
      if (!ReadEscape(text)) return false;
      continue;
    }
    Engine::AppendCharacter(text, Engine::ReadCharacter(m_text, m_at));
  }
  return true;
}

bool TextReader::ReadEscape(std::string& text) {
  static constexpr std::string_view kEscapes = "\"\\/bfnrt", kMeanings = "\"\\/\b\f\n\r\t";
  ++m_at;
  const char letter = Peek();
  if (letter != 'u') {
    const size_t which = kEscapes.find(letter);
    if (letter == '\0' || which == std::string_view::npos) return false;
    text += kMeanings[which];
    ++m_at;
    return true;
  }
  char32_t character = 0;
  if (!ReadHex(character)) return false;
  // A surrogate pair is one character; a lone surrogate is invalid.
  const bool isFirstHalf = character >= 0xD800 && character < 0xDC00;
  if (isFirstHalf && Peek() == '\\' && Peek(1) == 'u') {
    const size_t before = m_at++;
    char32_t second = 0;
    if (!ReadHex(second)) return false;
    if (second >= 0xDC00 && second < 0xE000) {
      character = 0x10000 + ((character - 0xD800) << 10) + (second - 0xDC00);
    } else {
      m_at = before;
    }
  }
  Engine::AppendCharacter(text, character);
  return true;
}

bool TextReader::ReadHex(char32_t& unit) {
  const std::string_view digits = m_text.substr(std::min(m_at + 1, m_text.size()), 4);
  uint32_t number = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number, 16);
  if (digits.size() < 4 || end != digits.data() + 4 || error != std::errc()) return false;
  unit = number;
  m_at += 5;
  return true;
}

}  // namespace

std::optional<Node> Parser::Load(std::string_view text, size_t* refusedAt) {
  TextReader reader(text);
  std::optional<Node> root = reader.Read();
  if (refusedAt) *refusedAt = reader.Position();
  return root;
}

}  // namespace TinyJSON
