#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// The cipher of the text files that scripts keep: DES in Base64. It hides them from curious eyes, no more.
std::string EncryptTextFile(std::span<const uint8_t> bytes);
// Throws FormatError for invalid input.
std::vector<uint8_t> DecryptTextFile(std::string_view text);
