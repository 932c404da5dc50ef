/*
 * Captures the return addresses of the current thread and turns them into text later. Here only
 * stores raw pointers; Text looks up each one through Describe, which demangles names with
 * ReadableName.
 */
#include "engine/values/CallStack.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <cstdint>
#include <cstdlib>
#include <memory>

#include <cstdio>

namespace Engine {
namespace {

// Includes the frames that Here drops, so at most 31 are kept.
constexpr int kMost = 32;

std::string Describe(void* place) {
  Dl_info info;
  // This is a return address, which may already point into the next function.
  const uintptr_t address = reinterpret_cast<uintptr_t>(place) - 1;
  if (!dladdr(reinterpret_cast<void*>(address), &info)) return "?";
  if (info.dli_sname) return ReadableName(info.dli_sname);
  const std::string file = info.dli_fname;
  char offset[32];
  std::snprintf(offset, sizeof offset, "+0x%zx", address - reinterpret_cast<uintptr_t>(info.dli_fbase));
  // Without a slash, rfind gives npos, and adding 1 wraps to 0, which keeps the whole name.
  return file.substr(file.rfind('/') + 1) + offset;
}

}  // namespace

CallStack CallStack::Here(int leftOut) {
  void* places[kMost];
  const int count = backtrace(places, kMost);
  const int first = leftOut + 1;  // this function
  CallStack stack;
  // If everything was left out, the trace stays empty.
  if (count > first) stack.m_places.assign(places + first, places + count);
  return stack;
}

std::string CallStack::Text() const {
  std::string text;
  for (void* place : m_places) text += (text.empty() ? "" : "\n") + Describe(place);
  return text;
}

std::string ReadableName(const char* symbol) {
  int status = 0;
  // The demangler allocates with malloc, hence std::free. If it fails, the symbol is returned
  // unchanged.
  const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(symbol, nullptr, nullptr, &status),
                                                         &std::free);
  return status == 0 ? name.get() : symbol;
}

}  // namespace Engine
