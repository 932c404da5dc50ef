/*
 * Finds the language of a locale name such as "de_AT.UTF-8" by comparing it with a table of
 * beginnings from top to bottom.
 */
#include "engine/device/SystemLanguage.h"

#include "engine/values/Text.h"

namespace Engine {
namespace {

// Beginnings are spelled with "_", as LanguageOfLocale compares them. A longer one must stand
// before its shorter form: after "zh", "zh_TW" would never be reached.
struct Row {
  std::string_view beginning;
  SystemLanguage language;
};

// The first that fits counts.
constexpr Row kLocales[] = {
    {"zh_CN", SystemLanguage::ChineseSimplified},
    {"zh_SG", SystemLanguage::ChineseSimplified},
    {"zh_Hans", SystemLanguage::ChineseSimplified},
    {"zh_TW", SystemLanguage::ChineseTraditional},
    {"zh_HK", SystemLanguage::ChineseTraditional},
    {"zh_MO", SystemLanguage::ChineseTraditional},
    {"zh_Hant", SystemLanguage::ChineseTraditional},
    {"zh", SystemLanguage::Chinese},
    {"en", SystemLanguage::English},
    {"fr", SystemLanguage::French},
    {"de", SystemLanguage::German},
    {"it", SystemLanguage::Italian},
    {"ja", SystemLanguage::Japanese},
    {"ko", SystemLanguage::Korean},
    {"pt", SystemLanguage::Portuguese},
    {"es", SystemLanguage::Spanish},
    {"ar", SystemLanguage::Arabic},
    {"nl", SystemLanguage::Dutch},
    {"id", SystemLanguage::Indonesian},
    {"pl", SystemLanguage::Polish},
    {"ru", SystemLanguage::Russian},
    {"sv", SystemLanguage::Swedish},
    {"th", SystemLanguage::Thai},
    {"tr", SystemLanguage::Turkish},
    {"uk", SystemLanguage::Ukrainian},
    {"vi", SystemLanguage::Vietnamese},
    {"C", SystemLanguage::English},
    {"POSIX", SystemLanguage::English},
};

}  // namespace

SystemLanguage LanguageOfLocale(std::string_view name) {
  // "zh-Hant-TW" becomes "zh_Hant_TW" and fits the row "zh_Hant", whose end is followed by "_".
  const std::string locale = Replace(name, "-", "_");
  if (locale.empty()) return SystemLanguage::English;
  for (const Row& row : kLocales) {
    // A language's own code must end there: "fil" is not Finnish.
    const bool isWhole = locale.find_first_of("_.@", row.beginning.size()) == row.beginning.size();
    // The equality is needed for a bare "de": no separator follows it, so isWhole is false. Case
    // counts, so "DE" gives Other.
    if (locale == row.beginning || (locale.starts_with(row.beginning) && isWhole)) return row.language;
  }
  return SystemLanguage::Other;
}

}  // namespace Engine
