#define PCRE2_CODE_UNIT_WIDTH 8
#include "engine/text/WholeCharacters.h"

#include <pcre2.h>

#include <algorithm>
#include <memory>
#include <stdexcept>
#include <string>

#include "engine/values/Characters.h"

namespace Engine {
namespace {

// \X would take emoji that stand side by side for one character, so they come first: each may have marks, a skin tone
// and the letters of a flag, and several may be joined.
constexpr char kWhole[] = R"((\p{ExtPict}[\p{M}\p{EMod}\x{E0020}-\x{E007F}]*)(?:\x{200D}(?1))*|\X)";

// Splits texts at the matches of a pattern.
class PieceFinder {
 public:
  explicit PieceFinder(const std::string& pattern)
      : m_code(pcre2_compile(reinterpret_cast<PCRE2_SPTR>(pattern.data()), pattern.size(), PCRE2_UTF | PCRE2_DOTALL,
                             &m_error, &m_errorPlace, nullptr)),
        m_match(m_code ? pcre2_match_data_create(1, nullptr) : nullptr) {
    if (!m_match) throw std::runtime_error("The pattern of whole characters is invalid.");
  }

  // Where the pieces begin, in UTF-16 units, and the end.
  std::vector<int32_t> Borders(std::u16string_view text) const {
    const std::string bytes = FromUnits(text);
    std::vector<int32_t> borders{0};
    for (size_t begin = 0; begin < bytes.size();) {
      const int found = pcre2_match(m_code.get(), reinterpret_cast<PCRE2_SPTR>(bytes.data()), bytes.size(), begin,
                                    PCRE2_ANCHORED | PCRE2_NO_UTF_CHECK, m_match.get(), nullptr);
      const size_t end = found >= 0 ? pcre2_get_ovector_pointer(m_match.get())[1] : bytes.size();
      borders.push_back(borders.back() + UnitCount(std::string_view(bytes).substr(begin, end - begin)));
      begin = end;
    }
    return borders;
  }

 private:
  struct Free {
    void operator()(pcre2_code* code) const { pcre2_code_free(code); }
    void operator()(pcre2_match_data* match) const { pcre2_match_data_free(match); }
  };
  int m_error = 0;
  size_t m_errorPlace = 0;
  std::unique_ptr<pcre2_code, Free> m_code;
  std::unique_ptr<pcre2_match_data, Free> m_match;
};

}  // namespace

std::vector<int32_t> CharacterBorders(std::u16string_view text) {
  static const PieceFinder whole(kWhole);
  return whole.Borders(text);
}

int32_t BorderBefore(std::u16string_view text, int32_t position) {
  const std::vector<int32_t> borders = CharacterBorders(text);
  return *(std::ranges::upper_bound(borders, std::max(position, 0)) - 1);
}
int32_t BorderBehind(std::u16string_view text, int32_t position) {
  const std::vector<int32_t> borders = CharacterBorders(text);
  const auto next = std::ranges::upper_bound(borders, position);
  return next == borders.end() ? borders.back() : *next;
}

int32_t LastTyped(std::u16string_view text) {
  static const PieceFinder typed(std::string(R"(\p{L}|\p{M}|)") + kWhole);
  const std::vector<int32_t> borders = typed.Borders(text);
  return borders.size() > 1 ? borders[borders.size() - 2] : 0;
}

}  // namespace Engine
