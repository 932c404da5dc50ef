#pragma once

#include <cstdint>
#include <span>

// Bytes from the system's cryptographic generator, for nonces. Throws InputOutputError when the system has none.
void FillStrongRandom(std::span<uint8_t> bytes);
