#include "base/containers/RentPool.h"

#include <cxxabi.h>

#include <cstdlib>

#include "base/runtime/FightDebuger.h"
#include "engine/values/Format.h"

namespace MavoGame {
namespace {

std::string NameOf(const std::type_info& type) {
  int status = 0;
  char* name = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
  std::string result = name ? name : type.name();
  std::free(name);
  return result;
}

}  // namespace

std::mutex ObjectPoolTracer::s_mutex;
Engine::Dictionary<std::string, ObjectPoolTracer::Callback> ObjectPoolTracer::s_stats;

void ObjectPoolTracer::Register(const std::type_info& type, TraceCallback rentCountCallback,
                                TraceCallback returnCountCallback) {
  const std::scoped_lock lock(s_mutex);
  s_stats.Add(NameOf(type), {std::move(rentCountCallback), std::move(returnCountCallback)});
}

void ObjectPoolTracer::Trace(std::string& sb) {
  const std::scoped_lock lock(s_mutex);
  for (const auto& [name, counts] : s_stats) {
    sb += Engine::Format("{0}: {1} rented, {2} free\n", name, counts.RentCount(), counts.ReturnCount());
  }
}

void ObjectPoolTracer::LogManyRents(const std::type_info& type, int32_t count) {
  Debuger::LogError("", "ObjectPool{0} gives out objects that don't come back: {1}", {NameOf(type), count});
}

void ObjectPoolTracer::LogNullReturn(const std::type_info& type) {
  Debuger::LogError("", "Returning Null object in ObjectPool{0}!", {NameOf(type)});
}

}  // namespace MavoGame
