#pragma once

#include <cstdint>

// What the scripts choose the device's level by. On Android exactly one of the three answers is true; among Apple's
// models an iPad 7 is both medium and high.
bool IsLowProfileDevice();
bool IsMediumProfileDevice();
bool IsHighProfileDevice();

// By the memory in MB.
bool DeviceLowMemSize();     // up to 1024
bool IsLowMemSizeDevice();   // up to 2048
bool IsMidMemSizeDevice();   // up to 3072
bool IsHighMemSizeDevice();  // more
// Whether memory is so low that fewer advertisements should be cached.
bool CheckAdCacheCount(int32_t iosLimit, int32_t androidLimit);

// Whether the graphics card reads compressed textures with transparency (ETC2).
bool TextureSupportCompress();
