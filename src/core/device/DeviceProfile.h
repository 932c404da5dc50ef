#pragma once

#include <cstdint>

// What the scripts choose the device's level by. On Android exactly one of the three answers is true; among Apple's
// models an iPad 7 is both medium and high.

// Whether the device is one of the weak ones.
bool IsLowProfileDevice();
// Whether the device is neither one of the weak ones nor one of the strong ones.
bool IsMediumProfileDevice();
// Whether the device is one of the strong ones.
bool IsHighProfileDevice();

// Whether it has up to 1024 MB of memory.
bool DeviceLowMemSize();
// Whether it has up to 2048 MB of memory.
bool IsLowMemSizeDevice();
// Whether it has more than 2048 and up to 3072 MB of memory.
bool IsMidMemSizeDevice();
// Whether it has more than 3072 MB of memory.
bool IsHighMemSizeDevice();
// Whether memory is so low that fewer advertisements should be cached.
bool CheckAdCacheCount(int32_t iosLimit, int32_t androidLimit);

// Whether the graphics card reads compressed textures with transparency (ETC2).
bool TextureSupportCompress();
