#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Helpers for JSON texts that are put together by hand. Every member ends with a comma; the braces are the caller's.
void AddJsonString(std::string& json, std::string_view key, std::string_view value);  // nothing is escaped
void AddJsonStringBetter(std::string& json, std::string_view key, std::string_view value);
void AddJsonInt(std::string& json, std::string_view key, int32_t value);
void AddJsonLong(std::string& json, std::string_view key, int64_t value);
void AddJsonFloat(std::string& json, std::string_view key, float value);
void AddJsonBool(std::string& json, std::string_view key, bool value);
void WriteString(std::string& json, std::string_view text);  // in quotes, with its escapes
// The last member needs no comma.
void DropLastComma(std::string& json);
