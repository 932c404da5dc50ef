#pragma once

#include <cstdint>
#include <string_view>

namespace Engine {

// The device's language. The numbers up to 41 are fixed by outside use; the rest are known by name only.
enum class SystemLanguage : int32_t {
  Chinese = 6,
  French = 14,
  German = 15,
  Italian = 21,
  Japanese = 22,
  Korean = 23,
  Portuguese = 28,
  Spanish = 34,
  ChineseSimplified = 40,
  ChineseTraditional = 41,
  English = 100,
  Arabic,
  Dutch,
  Indonesian,
  Polish,
  Russian,
  Swedish,
  Thai,
  Turkish,
  Ukrainian,
  Vietnamese,
  Other,
};

// The language of a locale name: "de_AT.UTF-8" is German, "zh_TW" traditional Chinese, an empty one English.
SystemLanguage LanguageOfLocale(std::string_view name);

}  // namespace Engine
